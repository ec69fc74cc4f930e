import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import "#scripts/client_core/time/time_scheduler";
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

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.TIME_HOURLY, () => this.showEvents(true), this);
  }

  override onShow() {
    this.showEvents();
    GALog.ga("c_open_view", { name: "activity_preview_window" });
  }

  private showEvents(keepPos = false) {
    this.list.createCellListByData(ActivityPreviewData.getSoredActivitys(), keepPos);
  }

  @ccg("windowNode.btn_close:but")
  onClickClose() {
    this.close();
  }
}
