import { component } from "#engine/component";
import type { TouchEvent } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Announces the week without ads. */
@component("free_ad_week_window")
export class FreeAdWeekWindow extends PopUp {
  static readonly resPath = "prefab/hall/ad/free_ad_week_window";

  override coverFight = false;

  /** Closes on any tap, even on the panel, as the window's text says. */
  override onTouchEnded({ target }: TouchEvent) {
    if (this.isFinish && !target.getComponent(Button)) this.close();
  }
}
