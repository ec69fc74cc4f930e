import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ConfigLoad } from "../config_load";

interface ActivityManager {
  isOpen?(): boolean;
}

/** Finds the manager of an activity. */
export const ActivityDataManager = {
  ActManagerConfig: new Map<string, ActivityManager>(),

  reqActManagerConfig(actType: string, manager: ActivityManager) {
    const managers = ActivityDataManager.ActManagerConfig;
    if (managers.has(actType)) Log.e("[FrameEvent]", "regEvent 重复注册配置:", actType);
    managers.set(actType, manager);
  },

  getActivityConfig(id: number) {
    return ConfigLoad.ActivityConfigData.getOne(id);
  },

  getActManagerByActId(id: number) {
    const row = ActivityDataManager.getActivityConfig(id);
    return row && ActivityDataManager.ActManagerConfig.get(row.ActType);
  },

  /** Whether an activity is open. True if it has no manager. */
  isActOpenByActId(id: number) {
    return ActivityDataManager.getActManagerByActId(id)?.isOpen?.() ?? true;
  },
};

bus.setModule("ActivityDataManager", ActivityDataManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ActivityDataManager: typeof ActivityDataManager;
  }
}
