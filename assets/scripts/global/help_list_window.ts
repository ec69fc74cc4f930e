import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { BaseWindow } from "#scripts/client_core/base_window";
import { gameTables } from "#scripts/client_core/game_tables";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import type { CommonTableView } from "./common_table_view";
import type { HelpRow } from "./help_list_item";

declare module "#scripts/client_core/game_tables" {
  interface GameTables {
    HelpConfigData: { getHelpList(name: string): HelpRow[] };
  }
}

/** Explains a feature, point by point. */
@component("help_list_window")
export class HelpListWindow extends BaseWindow {
  static readonly resPath = "prefab/common/help_list_window";

  override mask = BACKDROP_OPACITY;
  override clickHide = true;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.ribbon.title:lab") title: Label;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  /** `name` is that of a set of help rows. */
  override onShow({ title, name = "" }: { title?: string; name?: string } = {}) {
    if (title) this.title.text = title;
    this.list.createCellListByData(gameTables()?.HelpConfigData?.getHelpList(name) ?? []);
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
