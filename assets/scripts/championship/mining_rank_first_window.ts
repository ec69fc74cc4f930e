import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ActivityType } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { DIVISION_ID_OFFSET } from "./progress_champion_rank_window";
import { ServerChallengeData } from "./server_challenge_data";

/** Introduces a new round of a championship: the player's division, and what is ranked. */
@component("mining_rank_first_window")
export class MiningRankFirstWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/progressChampion/mining_rank_first_window";

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.division:spr") divisionImage: Sprite;
  @ncg("window.division:lab") division: Label;
  @ncg({ path: "window.text", type: "Label" }) text: Label;

  /** `event` is the type of the event. */
  override onShow(event: string) {
    const { ProgressChampionMgr, MineChampionMgr } = GameDataPlayer.getGamePlayer();
    const isMiningChampionship = event === ActivityType.MININGRANKACT;
    const { SegmentId } = isMiningChampionship ? MineChampionMgr : ProgressChampionMgr;
    const division = isMiningChampionship
      ? ConfigLoad.MineFightDanConfigData.getOne(SegmentId)
      : ServerChallengeData.getSegmentConfig(SegmentId);
    this.title.text = isMiningChampionship ? "i18n_26000036" : ServerChallengeData.getRankName();
    this.text.text = isMiningChampionship ? "i18n_26000110" : "i18n_26000113";
    this.division.text = division?.Dan ?? "";
    GF.setTexture(this.divisionImage, GameDataConst.DivisionBgPath + (SegmentId - DIVISION_ID_OFFSET));
  }

  @ccg("window.sure:but")
  onClickSure() {
    this.close();
  }
}
