import { component } from "#engine/component";
import { SingleOfferWindow } from "#scripts/commons/goods/single_offer_window";
import { GameEventType } from "#scripts/global/facts/game_event";

/** Sells the blessings that never end. */
@component("auto_blessing_window")
export class AutoBlessingWindow extends SingleOfferWindow {
  static readonly resPath = "prefab/hall/blessing/auto_blessing_window";

  protected override readonly productId = "H5_P20551_AutoBless_30";
  protected override readonly bought = GameEventType.BUY_AUTO_BLESSING;
}
