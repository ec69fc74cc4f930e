import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { SpriteFrame } from "#engine/sprite_frame";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getGameTables } from "#scripts/client_core/modules/game_tables";
import { TouchMode } from "#scripts/client_core/screens/ui_enum";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { addRays } from "#scripts/global/widgets/rays";
import { stretchScroll } from "#scripts/global/widgets/stretch_panel";
import type { BoxItem } from "./com_box_tip_cell";
import { PopUp } from "./pop_up";

interface BoxPreview {
  /** Text key of the title. */
  title?: string;
  icon_path?: string | SpriteFrame;
  /** Contents of the box, as a list or a string such as "11011001,50;11011002,1000". */
  item?: string | BoxItem[];
  cb?: unknown;
}

const ITEMS_PER_ROW = 3;
/** Height of each additional row. */
const ROW_HEIGHT = 130;
/** Maximum number of visible rows. If there are more, the list can be scrolled. */
const MAX_ROWS = 6;

function parseItems(items: string | BoxItem[] = []): BoxItem[] {
  if (typeof items !== "string") return items;
  const entries = items.split(";").filter(Boolean);
  return entries.map((entry) => {
    const [itemId, count] = entry.split(",").map(Number);
    return { itemId, count };
  });
}

/** Shows the contents of a box, or the rewards for a rank. */
@component("com_box_tip_window")
export class ComBoxTipWindow extends PopUp {
  static readonly resPath = "prefab/hall/common/com_box_tip_window";

  override touchMode = TouchMode.None;
  override touchEnabled = false;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.box:spr") box: Sprite;
  @ncg("window.glow") glow: Node;
  @ncg("window.content_bg") contentBg: Node;
  @ncg({ path: "window.content_bg.list", type: "common_table_view" }) list: CommonTableView;

  /** Height of the list's area with a single row. */
  private singleRowHeight = 0;

  override onLoad() {
    super.onLoad();
    this.singleRowHeight = this.contentBg.height;
    addRays(this.glow);
  }

  /**
   * Shows a preview. If the parameter is the ID of a box, only the name of the box is shown, as the title.
   */
  override onShow(param: BoxPreview | number = {}) {
    const { title, icon_path, item } = typeof param === "number" ? getBoxPreview(param) : param;
    if (icon_path) GF.setTexture(this.box, icon_path);
    if (title) this.title.text = title;
    const rows = GF.getTableViewList(parseItems(item), ITEMS_PER_ROW);
    const visibleRowCount = Math.max(1, Math.min(rows.length, MAX_ROWS));
    const height = this.singleRowHeight + ROW_HEIGHT * (visibleRowCount - 1);
    if (this.windowNode) stretchScroll(this.windowNode, this.contentBg, this.list, height);
    this.list.createCellListByData(rows);
  }
}

function getBoxPreview(id: number): BoxPreview {
  return { title: getGameTables()?.BoxConfigData?.getOne(id)?.displayName };
}
