import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { mayAffectItem } from "#scripts/global/items/item_change";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { TabsPageView } from "#scripts/global/lists/tabs_page_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import GameDataLinkageCard from "./gamedata_linkage_card";

const CARDS_PER_ROW = 3;

/** The deck with the player's cards, and buttons to get more. */
@component("linkage_card_page_list_view")
export class LinkageCardPageListView extends TabsPageView {
  static readonly resPath = "prefab/hall/activity/linkage_card/linkage_card_page_list_view";

  @ncg({ path: "tabView.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("BTM.btn_coupon.face.cost.num:lab") couponCountLabel: Label;
  @ncg({ path: "BTM.btn_coupon.face.cost.yueguang_card", type: "Sprite" }) couponImage: Sprite;
  private readonly couponId = GameDataLinkageCard.getExchangeId();

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    GF.setTexture(this.couponImage, GF.getLocalItemPath(this.couponId));
  }

  override onEnable() {
    super.onEnable();
    void GameDataLinkageCard.linkageCardRefresh();
    this.showCoupons();
    this.list.createCellListByData(
      GF.getTableViewList(GameDataLinkageCard.getCardsTableViewList(), CARDS_PER_ROW),
    );
  }

  @ccg("BTM.btn_coupon")
  async onClickCoupon() {
    if (GameDataPlayer.getItemCount(this.couponId) < 1) return GF.showObtainWay(this.couponId);
    const draw = () => GameDataLinkageCard.linkageCardDraw(GameDataLinkageCard.getVersion());
    const rewards = await runExclusively("card draw", draw);
    if (rewards?.length) openWindow("linkage_card_reward_show_window", { rewards });
  }

  @ccg("BTM.btn_record")
  onClickRecord() {
    openWindow("linkage_card_record_window");
  }

  @ccg("BTM.btn_exchange")
  onClickGiveAway() {
    openWindow("linkage_card_key_convert_window");
  }

  private onItemChanged({ itemId = 0 }: { itemId?: number } = {}) {
    if (mayAffectItem(itemId, this.couponId)) this.showCoupons();
  }

  private showCoupons() {
    this.couponCountLabel.text = Util.formatNumber(GameDataPlayer.getItemCount(this.couponId));
  }
}
