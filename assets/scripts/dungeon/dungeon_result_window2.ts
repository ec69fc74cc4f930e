import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Util } from "#scripts/global/definitions/util";
import { type DungeonResult, DungeonResultWindow } from "./dungeon_result_window";

/** The result of the Lamp Trial: the damage dealt, and the rewards for it. */
@component("dungeon_result_window2")
export class DungeonResultWindow2 extends DungeonResultWindow {
  static override readonly resPath = "prefab/hall/dungeon/dungeon_result_window2";

  @ncg("window.score.damage:lab") damage: Label;
  @ncg("window.score.record:lab") record: Label;

  protected override readonly defaultText = "i18n_332";

  override onShow(result: DungeonResult) {
    super.onShow(result);
    const bestDamage = ConfigLoad.DungeonListData.getLampDamageRecord();
    // Read the damage from the player's record, where the fight has stored it. A sweep repeats the best
    // result.
    const { hpReward = 0 } = GameDataPlayer.getGamePlayer() as { hpReward?: number };
    this.damage.text = Util.formatNumber(result.isSweep ? bestDamage : hpReward);
    this.record.text = `i18n_851:${Util.formatNumber(bestDamage)}`;
  }
}
