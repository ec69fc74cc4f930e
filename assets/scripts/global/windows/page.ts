import { ccg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";

/** A window as `page` makes it: as large as the screen, with the way back at the top. */
export abstract class Page extends BaseWindow {
  override displayType = DisplayType.FullCover;

  @ccg("top.back:but")
  onClickClose() {
    this.close();
  }
}
