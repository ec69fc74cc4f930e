import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";

/** Tells that the week without ads has begun. */
@component("free_ad_week_window")
export class FreeAdWeekWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/ad/free_ad_week_window";

  override mask = 204;
  override animType = AnimationType.Scale;
  override coverFight = false;

  @ncg("window") override windowNode: Node | undefined = undefined;

  /** It says so: a tap anywhere closes it, on the panel as well. */
  override onTouchEnded({ target }: TouchEvent) {
    if (this.isFinish && !target.getComponent(Button)) this.close();
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
