import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ENDED_TEXT, getStageState } from "./stage_state";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";
import { getPurchaseLimit, type StageOffer } from "./ultimate_adventurer_shop_item";

interface OfferIds {
  products: readonly string[];
  freeGifts: readonly (number | undefined)[];
}

/** The offers of the current stage, and the free pack of the day. */
@component("ultimate_adventurer_shop_window")
export class UltimateAdventurerShopWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/ultimate_adventurer/ultimate_adventurer_shop_window";

  override mask = 150;
  override animType = AnimationType.None;

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.time.time:lab") time: Label;
  private offerIds: OfferIds | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.showOffers, this);
    Notifier.listen(GameEventType.FREE_DIAMOND_REDPOINT, this.showOffers, this);
  }

  override onShow(offerIds?: OfferIds) {
    if (!offerIds) return;
    this.offerIds = offerIds;
    this.showOffers();
    this.setTimer(1, this.showTime);
  }

  /** Shows the offers, with sold-out ones last. */
  private showOffers() {
    if (!this.offerIds) return;
    const { products, freeGifts } = this.offerIds;
    const offers: StageOffer[] = [
      ...freeGifts.flatMap((freeGift) => (freeGift ? [{ freeGift }] : [])),
      ...products.map((productId) => ({ productId })),
    ];
    const getSortOrder = (offer: StageOffer) => Number(!getPurchaseLimit(offer).isOpen);
    this.list.createCellListByData(
      offers.sort((a, b) => getSortOrder(a) - getSortOrder(b)),
      true,
    );
  }

  private showTime() {
    const state = getStageState(UltimateAdventurerData.getAdventurerStage());
    this.time.text = "left" in state ? TimeUtils.getFormatTime(state.left) : ENDED_TEXT;
  }
}
