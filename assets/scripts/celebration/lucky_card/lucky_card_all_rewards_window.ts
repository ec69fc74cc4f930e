import { component } from "#engine/component";
import { Label } from "#engine/widgets/label";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { LuckyCardData, LuckyCardType } from "./lucky_card_data";

/** The rewards of a card for each day. */
@component("lucky_card_all_rewards_window")
export class LuckyCardAllRewardsWindow extends PopUp {
  static readonly resPath = "prefab/hall/celebration/lucky_card/lucky_card_all_rewards_window";

  override mask = 120;
  override animType = AnimationType.None;

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "window.tabs", type: "ToggleContainer" }) tabs: ToggleContainer;
  private cardType: number = LuckyCardType.Gold;

  /** `cardType` is the card to show first. */
  override onShow(cardType: number = LuckyCardType.Gold) {
    this.cardType = cardType;
    this.tabs.index = cardType - 1;
    this.initShowListData();
  }

  @ccg([1, 2, 3, 4].map((type) => ({ node: `window.tabs.Toggle${type}`, customEventData: type })))
  onToggleClick(_touch: unknown, cardType: number) {
    if (cardType === this.cardType) return;
    this.cardType = cardType;
    this.initShowListData();
  }

  private initShowListData() {
    this.list.clearCellList();
    this.list.createCellListByData(LuckyCardData.getConfigRewardsByType(this.cardType));
    const types = LuckyCardData.getCardTypeList();
    for (const [index, { node }] of this.tabs.toggles.entries()) {
      const type = types[index];
      node.active = type !== undefined;
      const name = type && LuckyCardData.getProductInfo(type)?.displayName;
      if (name) for (const label of node.getComponentsInChildren(Label)) label.text = name;
    }
  }
}
