import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { sortClaimableTasksFirst, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { getNextTaskChange } from "#scripts/game_data/rules/celebration";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { AppConst } from "#scripts/protocol/app_const";
import type { CelebrationView } from "./celebration_config";
import { CelebrationData } from "./celebration_data";

/** Tasks that earn festival items. They change every day. */
export class CeleTaskDataClass extends CelebrationData {
  override readonly actType = "CelebrationTasks";
  override readonly viewConfig: CelebrationView = {
    comp: "cele_task_main_view",
    showShop: false,
    showTime: true,
    redKey: RedDotKey.CeleTask,
    help: "CelebrationTasks",
  };
  readonly taskType = AppConst.TaskType.CelebrationTask;

  override initData() {}

  override onUnlockChange() {
    Notifier.trigger(GameEventType.CELE_TASKS_RED_POINT);
  }

  override onTimeHourly() {
    Notifier.trigger(GameEventType.CELE_TASKS_RED_POINT);
  }

  override isRed() {
    return this.inOpenTime() && this.isUnlock() && GameDataTask.celebrationRedpoint;
  }

  getTaskPools() {
    return ConfigLoad.TaskConfigData.getTasksByType(this.taskType);
  }

  getAllTaskList(): TaskRow[] {
    return ConfigLoad.TaskConfigData.getCelebrationTaskList(this.getCurrConfigAct()?.ID ?? 0);
  }

  getTaskList() {
    return sortClaimableTasksFirst(this.getAllTaskList());
  }

  getTaskRefreshTime(BeginTime: string) {
    return getNextTaskChange(ServerTime.getTimeStampByDate(BeginTime), ServerTime.getServerTime());
  }
}

export const CeleTaskData = new CeleTaskDataClass();

providers.getCelebrationPart = () => CeleTaskData.getCurrConfigAct()?.ID;

bus.setModule("CeleTaskData", CeleTaskData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    CeleTaskData: CeleTaskDataClass;
  }
}
