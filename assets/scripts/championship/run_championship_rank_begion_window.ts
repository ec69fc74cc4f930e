import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { toRankRewards } from "./rank_rewards";
import run_championship_rank_data from "./run_championship_rank_data";

interface SeasonOpening {
  /** The player's 0-based rank. */
  idx: number;
  /** Whether the season is new to the player. */
  isNew?: boolean;
}

/** The player's division in this season, and its rewards. */
@component("run_championship_rank_begion_window")
export class RunChampionshipRankBegionWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/run_championship_rank/run_championship_rank_begion_window";

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.division:lab") division: Label;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onShow({ idx, isNew = false }: SeasonOpening) {
    const division = run_championship_rank_data.getMyDivisionCfgData();
    this.title.text = isNew ? "i18n_31580005" : "i18n_787";
    this.division.text = division?.Dan ?? "";
    const rows = ConfigLoad.ChampionRewardsConfigData.getLeague(division?.ID ?? 0);
    this.list.createCellListByData(toRankRewards(rows, idx));
  }
}
