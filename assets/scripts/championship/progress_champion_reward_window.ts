import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { DIVISION_ID_OFFSET } from "./progress_champion_rank_window";
import { toRankRewards } from "./rank_rewards";
import { ServerChallengeData } from "./server_challenge_data";

/** The rewards for each rank in the player's division. */
@component("progress_champion_reward_window")
export class ProgressChampionRewardWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/progressChampion/progress_champion_reward_window";

  @ncg("window.division:spr") divisionImage: Sprite;
  @ncg("window.division:lab") division: Label;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onShow() {
    const { currentStage, selfIdx } = ServerChallengeData;
    this.division.text = ServerChallengeData.getSegmentConfig(currentStage)?.Dan ?? "";
    GF.setTexture(this.divisionImage, GameDataConst.DivisionBgPath + (currentStage - DIVISION_ID_OFFSET));
    const rows = ServerChallengeData.getConfigRankRewardByStage(currentStage);
    this.list.createCellListByData(toRankRewards(rows, selfIdx));
  }
}
