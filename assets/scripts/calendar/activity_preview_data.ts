import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { regActivityListData } from "#scripts/commons/events/act_client_config";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { claim } from "#scripts/game_data/claim";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { ActivityTimeState, ActivityType, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import "./activity_preview_event";
import { ActivityPreviewCellData } from "./activity_preview_entry";

const TABLE = "ActivityPreviewConfigData";

@regSysConfig("_ActivityPreviewData")
class PreviewSettings {
  /** 0 disables the calendar. */
  ActivityPreview = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PreviewSettings {}
}

/** The events of the next weeks, each with a small daily gift for players who can take part. */
class ActivityPreviewDataClass extends ActivityData {
  override activityType = "ActivityPreview";
  override lock = "ActivityPreview";
  override gOpenId = 8000040;
  private rows: TableRow<typeof TABLE>[] = [];
  private entries: ActivityPreviewCellData[] = [];

  override init() {
    super.init();
    Notifier.setThrottles(GameEventType.ACTIVITY_PREVIEW_STATE_CHANGE);
    subscribeToTables(this, [TABLE], this.onTablesLoaded);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.initData, this);
    Notifier.listen(GameEventType.GAME_DATA_CYCLE, this.onCounterChanged, this);
    Notifier.listen(GameEventType.ACTIVITY_PREVIEW_STATE_CHANGE, this.updateBadge, this);
  }

  override isOpen() {
    return Number(SystemInfo.ActivityPreview) !== 0 && super.isOpen();
  }

  override initData() {
    super.initData();
    this.entries = this.rows.map((row) => new ActivityPreviewCellData(row, this.rows));
    this.updateBadge();
  }

  override onTimeHourLy() {
    this.updateBadge();
  }

  /** Updates the badge, because unlocking an event also unlocks its gift. */
  override onSystemUnLock() {
    super.onSystemUnLock();
    this.updateBadge();
  }

  override onActOpenStateChange() {
    this.updateBadge();
  }

  override isRed() {
    return this.isHaveCanReceives();
  }

  /**
   * Returns the current events first, with claimable gifts at the top, then upcoming ones, then past ones.
   */
  getSoredActivitys() {
    const getStart = (entry: ActivityPreviewCellData) => entry.time.timeData.startTs ?? 0;
    const filterByState = (state: ActivityTimeState) => this.entries.filter((entry) => entry.state === state);
    const current = filterByState(ActivityTimeState.running).sort((a, b) => getStart(b) - getStart(a));
    const filterByReward = (state: RewardStatus) =>
      current.filter((entry) => entry.getRewardState() === state);
    const getEnd = (entry: ActivityPreviewCellData) => entry.time.timeData.endTs ?? 0;
    return [
      ...filterByReward(RewardStatus.CanRecevie),
      ...filterByReward(RewardStatus.UnDone),
      ...filterByReward(RewardStatus.HasRecevie),
      ...filterByState(ActivityTimeState.notstart).sort((a, b) => getStart(a) - getStart(b)),
      ...filterByState(ActivityTimeState.ended).sort((a, b) => getEnd(b) - getEnd(a)),
    ];
  }

  isHaveCanReceives() {
    return this.entries.some((entry) => entry.getRewardState() === RewardStatus.CanRecevie);
  }

  async requestReward(id: number) {
    await claim("ActPreviewGetReward", { ActPreviewId: id });
  }

  getBannerDesc() {
    const next = this.getSoredActivitys().find((entry) => entry.state === ActivityTimeState.notstart);
    return next ? `i18n_8001805(${next.row.Name})` : "";
  }

  showWindow() {
    ViewFactory.closeWindow("banner_list_window");
    openWindow("activity_preview_window");
  }

  /** Updates the badge. It stays off while the calendar is closed, although gifts may be available. */
  private updateBadge() {
    RedDotSystem.getInstance().setRedDot(RedDotKey.ActivityPreview, this.isOpen() && this.isRed());
  }

  private onTablesLoaded({ [TABLE]: rows = [] }: LoadedTables) {
    this.rows = rows.toSorted((a, b) => a.ID - b.ID);
  }

  private onCounterChanged({ key }: { key: string | number }) {
    if (this.entries.some(({ cycleKey }) => cycleKey === `${key}`))
      Notifier.trigger(GameEventType.ACTIVITY_PREVIEW_STATE_CHANGE);
  }
}

export const ActivityPreviewData = new ActivityPreviewDataClass();

ActivityPreviewData.init();
bus.setModule("ActivityPreviewData", ActivityPreviewData);
regActivityListData(ActivityType.ActivityPreview, {
  show_cb: [ActivityPreviewData.isOpen, ActivityPreviewData],
  red_dot_key: RedDotKey.ActivityPreview,
  jump_cb: [ActivityPreviewData.showWindow, ActivityPreviewData],
  getDescFun: [ActivityPreviewData.getBannerDesc, ActivityPreviewData],
});

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ActivityPreviewData: typeof ActivityPreviewData;
  }
}
