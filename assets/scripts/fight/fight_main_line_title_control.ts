import { component } from "#engine/component";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { isBossStage } from "#scripts/battle/definitions/fight_const";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { TitleControl } from "./fight_title_view";

const SIGN_X_BESIDE_CALL = -114;

/** Fills the HUD in the main line: the level, and the progress towards its boss. */
@component("fight_main_line_title_control")
export class FightMainLineTitleControl extends TitleControl {
  override onBegin(stage: FieldStateConfig, duration: number) {
    const { title, whiteLabel, loop, sign } = this.view;
    title.text = stage.Title;
    whiteLabel.text = `${stage.HighLevel}-${stage.LowLevel}`;
    if (isBossStage(stage)) return this.startCountdown(duration);
    const bossStage = ConfigLoad.FieldStateData.getStageById(stage.BossFieldID) ?? 0;
    loop.node.active = true;
    // After a defeat, the bar is full because the boss can be challenged. Move the HUD aside for the button
    // that challenges the boss.
    const isBossWaiting = GameDataPlayer.getGamePlayer().CurProgressLoop === 1;
    if (isBossWaiting) sign.x = SIGN_X_BESIDE_CALL;
    loop.progress = isBossWaiting ? 1 : bossStage > 0 ? stage.Stage / bossStage : 0;
  }
}
