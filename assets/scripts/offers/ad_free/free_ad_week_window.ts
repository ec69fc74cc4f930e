import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";

/** Tells that the week without ads has begun. */
@component("free_ad_week_window")
export class FreeAdWeekWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/ad/free_ad_week_window";

  override mask = 204;
  override clickHide = true;
  override animType = AnimationType.Scale;
  override coverFight = false;

  @ncg("window") override windowNode: Node | undefined = undefined;

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
