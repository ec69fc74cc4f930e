import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getGameTables } from "#scripts/client_core/modules/game_tables";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { stretchScroll } from "#scripts/global/widgets/stretch_panel";
import { PopUp } from "./pop_up";

/** Maximum number of visible rows. If there are more, the list can be scrolled. */
const MAX_ROWS = 5;

/** Explains a feature, point by point. */
@component("help_list_window")
export class HelpListWindow extends PopUp {
  static readonly resPath = "prefab/common/help_list_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;
  override clickHide = true;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.board") board: Node;
  @ncg({ path: "window.board.list", type: "common_table_view" }) list: CommonTableView;
  /** Height of the board with one row. */
  private singleRowHeight = 0;

  override onLoad() {
    super.onLoad();
    this.singleRowHeight = this.board.height;
  }

  /** Shows the rows of the help table that belong to `name`. */
  override onShow({ title, name = "" }: { title?: string; name?: string } = {}) {
    if (title) this.title.text = title;
    const rows = getGameTables()?.HelpConfigData?.getHelpList(name) ?? [];
    const visibleRowCount = Math.max(1, Math.min(rows.length, MAX_ROWS));
    const height =
      this.singleRowHeight + (visibleRowCount - 1) * (this.list.cellItemTempSize.height + this.list.spacing);
    if (this.windowNode) stretchScroll(this.windowNode, this.board, this.list, height);
    this.list.createCellListByData(rows);
  }
}
