import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { LineupRecommend } from "./lineup_recommend";

/** Recommends teams of gloops that fight well together. */
@component("lineup_recommend_window")
export class LineupRecommendWindow extends PopUp {
  static readonly resPath = "prefab/hall/lineup_recommend/lineup_recommend_window";

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onShow() {
    this.list.createCellListByData(LineupRecommend.getSoreConfigs());
  }
}
