import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseReward } from "#scripts/global/items/reward_entry";
import { RewardItem } from "#scripts/global/items/reward_item";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { MissedRequests } from "#scripts/global/windows/missed_requests";
import { BattlePassData } from "./battlepass_data";
import { getPassPriceText, getPassProduct, isPassBought, Pass, passNames, showRebate } from "./passes";

const missedRequests = new MissedRequests("battlepass_buy_pop_window");
const TAB_PATH = "ui.toggleGroup.Toggle";
const REWARDS_PER_ROW = 5;

/** Sells the passes of the season and lists the rewards of each. */
@component("battlepass_buy_pop_window")
export class BattlepassBuyPopWindow extends BaseWindow {
  static readonly resPath = "prefab/battlepass/battlepass_buy_pop_window";
  /** Preloaded, otherwise the rewards appear late the first time. */
  static readonly dependentAssets = [{ path: RewardItem.resPath, type: "prefab" }];

  override mask = BACKDROP_OPACITY;
  override displayType = DisplayType.FreeFloat;
  override animType = AnimationType.Scale;
  /** Allows two of these windows, because both passes may be offered at the same time. */
  override duplicate = true;

  @ncg("ui") override windowNode: Node | undefined = undefined;
  @ncg("ui.gift_title.price:lab") title: Label;
  @ncg("ui.toggleGroup") tabs: Node;
  @ncg({ list: `${TAB_PATH}[1-2]`, type: "Toggle" }) toggles: Toggle[];
  @ncg({ path: "ui.buyPass:but", type: "Node" }) buyButton: Node;
  @ncg("ui.buyPass:but.price:lab") price: Label;
  @ncg("ui.buyPass:but.chaoji.rebates:lab") rebate: Label;
  @ncg({ path: "ui.content_node.common_table_view", type: "common_table_view" }) list: CommonTableView;
  private pass = Pass.advanced;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.BATTLEPASS_BUY_ITEM, this.showPrice, this);
    Notifier.listen(GameEventType.BATTLEPASS_NEXTPASS, () => this.showPass(this.pass), this);
  }

  override onShow(pass?: Pass) {
    missedRequests.repeat(this);
    this.tabs.active = BattlePassData.isSenorBattlePass();
    this.showPass(pass === Pass.senior ? Pass.senior : Pass.advanced);
  }

  @ccg([
    { node: `${TAB_PATH}1`, customEventData: Pass.advanced },
    { node: `${TAB_PATH}2`, customEventData: Pass.senior },
  ])
  onClickTab(_event: unknown, pass: Pass) {
    if (pass !== this.pass) this.showPass(pass);
  }

  @ccg("ui.buyPass:but")
  onClickBuy() {
    const product = getPassProduct(this.pass);
    if (product && ShopData.canBuyProduct(product.productId)) GF.gamePay(product, {});
  }

  @ccg("ui.close:but")
  onClickClose() {
    this.close();
  }

  private showPass(pass: Pass) {
    this.pass = pass;
    this.toggles[pass - 1].setQuietly(true);
    this.title.text = passNames[pass];
    showRebate(this.rebate, pass);
    this.showPrice();
    this.list.createCellListByData(GF.getTableViewList(sumRewards(pass), REWARDS_PER_ROW));
  }

  private showPrice() {
    this.price.text = getPassPriceText(this.pass);
    GF.setNodeGray(this.buyButton, isPassBought(this.pass), true);
  }
}

/** Total count of each reward on the track that the pass opens. */
function sumRewards(pass: Pass) {
  const counts = new Map<number, number>();
  for (const { advancedReward, SeniorReward } of BattlePassData.getBpRewardCfgList()) {
    const reward = pass === Pass.senior ? SeniorReward : advancedReward;
    if (!reward) continue;
    const { item, count = 0 } = parseReward(reward);
    counts.set(Number(item), (counts.get(Number(item)) ?? 0) + count);
  }
  return [...counts].map(([item, count]) => ({ item, count })).sort((a, b) => a.item - b.item);
}
