import { component } from "#engine/component";
import type { TouchEvent } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Tells that the week without ads has begun. */
@component("free_ad_week_window")
export class FreeAdWeekWindow extends PopUp {
  static readonly resPath = "prefab/hall/ad/free_ad_week_window";

  override coverFight = false;

  /** It says so: a tap anywhere closes it, on the panel as well. */
  override onTouchEnded({ target }: TouchEvent) {
    if (this.isFinish && !target.getComponent(Button)) this.close();
  }
}
