import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getPartTimes } from "#scripts/game_data/rules/celebration";
import { isRunning } from "#scripts/game_data/rules/event_times";
import { SystemLock } from "#scripts/game_data/systemLock";
import { ActivityType } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { JumpTarget } from "#scripts/global/definitions/jump";
import { type JumpExtra, JumpModule } from "#scripts/global/definitions/jump_module";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { watchWindow } from "#scripts/global/windows/watch_window";
import { CelebrationViewConfig } from "./celebration_config";
import type { CelebrationPart } from "./celebration_data";

const HUB_WINDOW = "celebration_main_window";

const JUMP_ALLOWED = 0;
const JUMP_LOCKED = 1;
const JUMP_NOT_NOW = 2;

export interface CelebrationOpening {
  /** ID of the part to open first. */
  actId?: number;
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    celebration_main_window: CelebrationOpening | undefined;
  }
}

/** The celebration as a whole: a single event in the list of banners, with all its parts in one window. */
export class _CelebrationActsData extends ActivityData {
  override activityType = ActivityType.NationalDay;
  override lock = SystemTargetType.NationalDay;
  /** Index of the part that is selected in the window. */
  selectedIndex = 0;
  private parts: CelebrationPart[] | undefined = undefined;

  /** No listeners, because the state is computed on each call. */
  override init() {}

  override initData() {
    super.initData();
    for (const { model } of CelebrationViewConfig.values()) model?.init();
    JumpModule.registerTarget(JumpTarget.NationalDay, this);
  }

  override onActOpenStateChange() {}

  getConfigActs(): readonly CelebrationPart[] {
    const celebrationId = this.getActCfgByType()?.ID;
    this.parts ??= ConfigLoad.ActivitySubConfigData.getArray().filter(
      ({ RelatedActID }) => RelatedActID === celebrationId,
    );
    return this.parts;
  }

  getShowActs() {
    return this.getConfigActs()
      .filter(({ BeginTime, RunTime }) => GF.isOpenTimeByBeginRunTime(BeginTime, RunTime))
      .sort((a, b) => a.Priority - b.Priority);
  }

  getActShowIdx(actType: string) {
    return Math.max(
      0,
      this.getShowActs().findIndex(({ ActType }) => ActType === actType),
    );
  }

  isActivityOpenByID(id: number) {
    return this.getShowActs().some(({ ID }) => ID === id);
  }

  getEndTime(BeginTime: string, RunTime: number) {
    return ServerTime.getTimeStampByDate(BeginTime) + 60 * RunTime;
  }

  /**
   * End of a part's current run, in seconds of server time. A part starts again whenever the whole
   * celebration does.
   */
  getRunEnd({ BeginTime, RunTime }: CelebrationPart) {
    const celebrationRun = this.getActTimeData()?.getTimeCmpInfo();
    if (!celebrationRun || !isRunning(celebrationRun)) return this.getEndTime(BeginTime, RunTime);
    const start = ServerTime.getTimeStampByDate(BeginTime);
    return getPartTimes(celebrationRun, start, RunTime, ServerTime.getServerTime()).end;
  }

  showWindow(opening?: CelebrationOpening) {
    openWindow(HUB_WINDOW, opening);
    ViewFactory.closeWindow("banner_list_window");
  }

  onHandleJump(opening?: CelebrationOpening, extra: JumpExtra = {}) {
    if (!this.isOpen()) {
      GF.showTip(this.isUnLock() ? "i18n_763" : SystemLock.getDesc(this.lock));
      return extra.onJumpCheck?.(JUMP_LOCKED);
    }
    if (opening?.actId && !this.isActivityOpenByID(opening.actId)) {
      GF.showTip("i18n_942");
      return extra.onJumpCheck?.(JUMP_NOT_NOW);
    }
    extra.onJumpCheck?.(JUMP_ALLOWED);
    watchWindow(HUB_WINDOW, extra);
    this.showWindow(opening);
  }
}

export const CelebrationActsData = new _CelebrationActsData();

bus.setModule("CelebrationActsData", CelebrationActsData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    CelebrationActsData: _CelebrationActsData;
  }
}
