import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ENDED_TEXT, stateOf } from "./stage_state";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";
import { purchaseLimit, type StageOffer } from "./ultimate_adventurer_shop_item";

interface Shelf {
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
  private shelf: Shelf | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.showOffers, this);
    Notifier.listen(GameEventType.FREE_DIAMOND_REDPOINT, this.showOffers, this);
  }

  override onShow(shelf?: Shelf) {
    if (!shelf) return;
    this.shelf = shelf;
    this.showOffers();
    this.setTimer(1, this.showTime);
  }

  /** Shows the offers, with sold-out ones last. */
  private showOffers() {
    if (!this.shelf) return;
    const { products, freeGifts } = this.shelf;
    const offers: StageOffer[] = [
      ...freeGifts.flatMap((freeGift) => (freeGift ? [{ freeGift }] : [])),
      ...products.map((productId) => ({ productId })),
    ];
    const isGone = (offer: StageOffer) => Number(!purchaseLimit(offer).isOpen);
    this.list.createCellListByData(
      offers.sort((a, b) => isGone(a) - isGone(b)),
      true,
    );
  }

  private showTime() {
    const state = stateOf(UltimateAdventurerData.getAdventurerStage());
    this.time.text = "left" in state ? TimeUtils.getFormatTime(state.left) : ENDED_TEXT;
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    ultimate_adventurer_shop_window: Shelf | undefined;
  }
}
