import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { ActivityPreviewData } from "./activity_preview_data";

/** The calendar of events. */
@component("activity_preview_window")
export class ActivityPreviewWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/activity_preview/activity_preview_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.ScrollView", type: "common_table_view" }) list: CommonTableView;

  override onShow() {
    this.list.createCellListByData(ActivityPreviewData.getSoredActivitys());
    GALog.ga("c_open_view", { name: "activity_preview_window" });
  }

  @ccg("windowNode.btn_close:but")
  onClickClose() {
    this.close();
  }
}
