import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";

/**
 * Base of windows whose prefab is built with the kit's `popUp`: the panel grows when it opens, and the cross
 * closes it.
 */
export abstract class PopUp extends BaseWindow {
  override mask = 204;
  override animType: AnimationType | string = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;

  @ccg({ node: "window.close:but", optional: true })
  onClickClose() {
    this.close();
  }
}
