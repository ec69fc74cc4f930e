import { component } from "#engine/component";
import { SingleOfferWindow } from "#scripts/commons/goods/single_offer_window";
import { GameEventType } from "#scripts/global/facts/game_event";

/** Sells the card whose owner never has to watch an ad again. */
@component("free_ad_window")
export class FreeAdWindow extends SingleOfferWindow {
  static readonly resPath = "prefab/hall/ad/free_ad_window";

  protected override readonly productId = "H5_P20551_AD60";
  protected override readonly bought = GameEventType.BUY_FREE_AD;
}
