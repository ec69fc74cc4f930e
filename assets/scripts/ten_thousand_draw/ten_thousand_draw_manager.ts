import { Notifier } from "#scripts/client_core/events/notifier";
import { BusinessModuleCreate } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { isOffered } from "#scripts/commons/rewards/offered_tasks";
import { getClaimCount } from "#scripts/commons/shop/gifts";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import { register_handler } from "#scripts/entity/watchers";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { ConfigArrayData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { TaskConst } from "#scripts/game_data/task_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { AppConst } from "#scripts/protocol/app_const";
import type { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { ShTaskData } from "./sh_task_data";
import "./ten_thousand_draw_settings";

type TasksResponse = Awaited<ReturnType<typeof sendRequest<"TasksGetReward">>>;

/** IDs of rows of `ExchangeItemsConfigData` that are needed in the code. */
export const TenThousandDrawFreeItems = { FreeItem: 25 };

/** ID of the event in `ActivityConfigData`. */
const ACTIVITY_ID = 28;

/** Thirty days with tasks for summons, and with a shop whose products change every three days. */
export class TenThousandDrawClass extends BusinessModuleCreate("TenThousandDraw") {
  Draw10000TimeData = new ConfigArrayData<TableRow<"Draw10000TimeData">>();
  private readonly tasks = new ShTaskData(
    AppConst.TaskType.TenThousandDraw,
    ACTIVITY_ID,
    RedDotKey.TenThousandDrawTask,
  );
  private hasStartedTasks = false;

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    subscribeToTables(this, ["Draw10000TimeData"], this.onTablesLoaded);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onPlayerInit, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateShopRedDot, this);
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.updateShopRedDot, this);
    register_handler("GameDraw10000Manager", "EndTime", () =>
      Notifier.trigger(GameEventType.TEN_THOUSAND_DRAW_TIME_UPDATE),
    );
  }

  get activityStartTime() {
    return this.times?.StartTime ?? 0;
  }

  get activityEndTime() {
    return this.times?.EndTime ?? 0;
  }

  isOpen() {
    const { TenThousandDrawTask, TenThousandDrawShop } = SystemTargetType;
    const isUnlocked = [TenThousandDrawTask, TenThousandDrawShop].some((lock) => SystemLock.isUnlock(lock));
    return isUnlocked && this.activityEndTime > ServerTime.getServerTime();
  }

  // Tasks

  getTaskType(taskId: number | string) {
    return this.tasks.getTaskType(taskId);
  }

  getTaskList() {
    return this.tasks.getTaskList();
  }

  getTaskState(taskId: number) {
    return this.tasks.getTaskState(taskId);
  }

  getCanReceiveTaskIdList() {
    const isDone = ({ ID }: { ID: number }) => this.getTaskState(ID) === TaskConst.TaskState.Completed;
    return this.getTaskList()
      .filter((task) => isOffered(task) && isDone(task))
      .map(({ ID }) => ID);
  }

  async requestTasksGetReward(callback?: (response: TasksResponse) => void) {
    const ids = this.getCanReceiveTaskIdList();
    if (ids.length === 0) return;
    const response = await sendRequestOnce("TasksGetReward", { TaskIds: ids.join(",") });
    if (response) callback?.(response);
  }

  // Shop

  isShopRedPoint() {
    if (!SystemLock.isUnlock(SystemTargetType.TenThousandDrawShop)) return false;
    return getClaimCount(TenThousandDrawFreeItems.FreeItem) < 1;
  }

  updateShopRedDot() {
    RedDotSystem.getInstance().setRedDot(RedDotKey.TenThousandDrawShop, this.isShopRedPoint());
  }

  private get times() {
    return GameDataPlayer.getGamePlayer()?.ActivityManager?.Draw10000Mgr;
  }

  /** Called after every login, including reconnects. The tasks are only initialized once. */
  private onPlayerInit() {
    try {
      if (this.hasStartedTasks)
        RedDotSystem.getInstance().setRedDot(RedDotKey.TenThousandDrawTask, this.tasks.isTaskRedDot());
      else this.tasks.init();
      this.hasStartedTasks = true;
      this.updateShopRedDot();
    } catch (error) {
      Log.w(this._TAG, "updating the badges failed:", error);
    }
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.Draw10000TimeData = new ConfigArrayData(tables.Draw10000TimeData);
  }
}

export const TenThousandDraw = TenThousandDrawClass.initInstance(TenThousandDrawClass);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    TenThousandDraw: TenThousandDrawClass;
  }
}
