import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import type { CelebrationView } from "./celebration_config";
import type { CelebrationPart } from "./celebration_data";

interface Hub {
  onClickShop(): void;
}

/** The theme of the celebration, with the icons that open its parts. */
@component("celebration_theme_base_view")
export class CelebrationThemeBaseView extends BaseView {
  @ncg({ path: "icon_table_view", type: "common_table_view" }) icons: CommonTableView;
  @ncg("bottom.shop") shop: Node;
  private hub: Hub | undefined = undefined;

  initUI(hub: Hub, parts: readonly CelebrationPart[], index: number) {
    // Bind the nodes first, because the main window may call this before `onLoad`.
    this.initParse();
    this.hub = hub;
    this.icons.initCellDataList(parts, "celebration_theme_icon_item");
    this.icons.createCellList();
    this.icons.scrollToIndexItem(index);
  }

  refreshShop({ showShop }: CelebrationView, _part: CelebrationPart) {
    this.shop.active = showShop;
  }

  @ccg("bottom.shop")
  onClickShop() {
    this.hub?.onClickShop();
  }

  @ccg("bottom.btn_close")
  onClickClose() {
    ViewFactory.closeWindow("celebration_main_window");
  }
}
