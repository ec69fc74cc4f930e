import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { getWeight, TreasuryBarType } from "#scripts/game_data/rules/treasury_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import type { TreasuryLine } from "./treasury_all_reward_cell";
import { TreasuryData } from "./treasury_data";

const REWARDS_PER_ROW = 4;

/** All rewards of both treasuries, with their probabilities. */
@component("treasury_all_reward_window")
export class TreasuryAllRewardWindow extends PopUp {
  static readonly resPath = "prefab/hall/celebration/treasury/treasury_all_reward_window";

  override mask = 150;
  override animType = AnimationType.None;

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  /** Lists the rewards of both treasuries, with the open one first. */
  override onShow(barType: TreasuryBarType) {
    const order =
      barType === TreasuryBarType.common
        ? [TreasuryBarType.common, TreasuryBarType.super]
        : [TreasuryBarType.super, TreasuryBarType.common];
    this.list.clearCellList();
    this.list.createCellListByData(order.flatMap(getLines));
  }
}

/** Returns the title of a treasury and the rows with its rewards, rarest first. */
function getLines(barType: TreasuryBarType): TreasuryLine[] {
  const isSuper = barType === TreasuryBarType.super;
  const chances = TreasuryData.getRewardConfigByType(barType)
    .sort((a, b) => getWeight(barType, a) - getWeight(barType, b))
    .map((data) => ({ data, showProbStr: `${isSuper ? data.ShowSeniorRate : data.ShowNormalRate}%` }));
  return [
    { type: 0, title: isSuper ? "i18n_11924" : "i18n_11923" },
    ...GF.getTableViewList(chances, REWARDS_PER_ROW).map((data): TreasuryLine => ({ type: 1, data })),
  ];
}
