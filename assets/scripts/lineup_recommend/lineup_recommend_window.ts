import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { BaseWindow } from "#scripts/client_core/base_window";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import { AnimationType } from "#scripts/client_core/ui_enum";
import type { CommonTableView } from "#scripts/global/common_table_view";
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
