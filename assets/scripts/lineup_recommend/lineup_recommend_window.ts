import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { LineupRecommend } from "./lineup_recommend";

/** Teams that fight well together. */
@component("lineup_recommend_window")
export class LineupRecommendWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/lineup_recommend/lineup_recommend_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onShow() {
    this.list.createCellListByData(LineupRecommend.getSoreConfigs());
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
