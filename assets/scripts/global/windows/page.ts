import { ccg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";

/**
 * Base of windows whose prefab is built with the kit's `page`: as large as the screen, with a back button at
 * the top.
 */
export abstract class Page extends BaseWindow {
  override displayType = DisplayType.FullCover;

  @ccg("top.back:but")
  onClickClose() {
    this.close();
  }
}
