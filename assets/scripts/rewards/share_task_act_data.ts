import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ActivityDataStatic } from "#scripts/game_data/activities/activity_data_static";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { ActivityType } from "#scripts/global/definitions/game_enums";
import { openWindow } from "#scripts/global/windows/open_window";

/** The event that rewards players for inviting friends. */
export class ShareTaskActData extends ActivityDataStatic {
  static override activityType = ActivityType.SHARE_TASK_ACT;
  static override actId = 4;

  static override isOpen() {
    // biome-ignore lint/complexity/noThisInStatic: the parent reads the fields of this class
    return Boolean(SystemInfo.shareTaskOpen) && core.Frame.canShare2SNS() && super.isOpen();
  }

  static override isRed() {
    return GameDataTask.shareTaskRedpoint;
  }

  static showWindow() {
    openWindow("task_share_window");
  }
}

bus.setModule("ShareTaskActData", ShareTaskActData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ShareTaskActData: typeof ShareTaskActData;
  }
}
