import type { ComponentName } from "#engine/component";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { type BusinessModules, bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { sortClaimableTasksFirst, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { findGift, type Gift, isGiftLeft } from "#scripts/commons/shop/gifts";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { register_handler } from "#scripts/entity/watchers";
import { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { ActivityType, ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import "./task_news";

const { TaskType } = AppConst;

/** Data that differs between an event's variant for new players and the normal one. */
interface Variant {
  /** `pos` of the free pack in `ExchangeItemsConfigData`. */
  freepos: string;
  storeID: number;
  lock: string;
  taskType: number;
}

/**
 * A week in which summons give additional rewards: rounds of tasks, and a shop with a free pack. New players
 * start with a variant of their own. When that ends, the same object switches to the normal variant.
 */
export abstract class DrawWeekActivity extends ActivityData {
  listdata: Product[] = [];
  storeFreeItem: Gift | undefined = undefined;
  freepos = "";
  storeID = 0;
  taskType = 0;
  isNewHand = false;
  _isOpen = false;
  /** Time of the variant for new players; undefined in the normal variant. */
  private newHandTime: ActTimeData | undefined = undefined;

  abstract readonly normalCfg: Variant;
  abstract readonly newHandCfg: Variant;
  /** Triggered when the badges may have changed. */
  abstract readonly redPointEvent: EventName;
  /** Triggered when a task has changed, or when the next round has begun. */
  abstract readonly taskListEvent: EventName;
  /**
   * Triggered when the free pack was claimed, or can be claimed again. This changes its place in the shop.
   */
  abstract readonly storeListEvent: EventName;
  protected abstract readonly mainWindow: ComponentName;

  abstract getNewManager(): { EndTime: number } | undefined;
  /** Current round of the player, 0-based. */
  abstract getShowCount(): number;

  override init() {
    super.init();
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.onExchange, this);
    // Update the badges for a new list, because each round has other tasks.
    Notifier.listen(this.taskListEvent, () => Notifier.trigger(this.redPointEvent), this);
  }

  override initData() {
    this.getIsNewHand();
    super.initData();
    const rows = ShopData.getProductsByStoreId(this.storeID);
    this.listdata = rows.flatMap(({ productId }) => ShopData.getProductInfo(productId) ?? []);
    this.storeFreeItem = findGift(this.freepos);
  }

  // Variant and time

  getIsNewHand() {
    this.isNewHand = this.getNewHandEndTime() > ServerTime.getServerTime();
    Object.assign(this, this.isNewHand ? this.newHandCfg : this.normalCfg);
    return this.isNewHand;
  }

  getNewHandEndTime() {
    return this.getNewManager()?.EndTime ?? 0;
  }

  override initActTime() {
    this.newHandTime = undefined;
    if (!this.getIsNewHand()) return super.initActTime();
    const startTs = ServerTime.getServerTime();
    const endTs = this.getNewHandEndTime();
    const span = { timeType: ActTimeType.BEGIN_END, startTs, endTs, duration: endTs - startTs };
    this.newHandTime = ActTimeData.createWithTime(this.activityType, span);
    return this.newHandTime;
  }

  override getActTimeData() {
    this.switchVariantIfOver();
    return this.newHandTime ?? super.getActTimeData();
  }

  /** Switches to the normal variant if the one for new players has ended. */
  private switchVariantIfOver() {
    if (!this.newHandTime || this.getIsNewHand()) return;
    Log.w("[DrawWeek]", "new hand is end, create new act data");
    this.newHandTime = undefined;
    this.initData();
    this.checkActState();
  }

  protected isRunningNow() {
    this.switchVariantIfOver();
    this.getIsNewHand();
    this._isOpen = super.isOpen();
    return this._isOpen;
  }

  override isOpen() {
    return this.isRunningNow() && !this.isNewHand;
  }

  override onActOpenStateChange() {
    this.initData();
    Notifier.trigger(this.redPointEvent);
  }

  showWindow() {
    ViewFactory.closeWindow("banner_list_window");
    openWindow(this.mainWindow);
  }

  // Shop

  getProducts() {
    return this.listdata;
  }

  getStoreFreeItem() {
    return this.storeFreeItem;
  }

  isStoreFreeRed() {
    return isGiftLeft(this.storeFreeItem);
  }

  isStoreRed() {
    const isOpen = this.isOpen();
    return (this.isNewHand || isOpen) && this.isStoreFreeRed();
  }

  private onExchange(id: number) {
    if (id !== this.storeFreeItem?.ID) return;
    Notifier.trigger(this.redPointEvent);
    Notifier.trigger(this.storeListEvent);
  }

  // Tasks

  getTaskPools() {
    return ConfigLoad.TaskConfigData.getTasksByType(this.taskType);
  }

  getTaskStartPoolId() {
    return Math.min(...Object.keys(this.getTaskPools()).map(Number));
  }

  getTaskMaxCount() {
    return Object.keys(this.getTaskPools()).length;
  }

  getTasks(): TaskRow[] {
    return sortClaimableTasksFirst(
      this.getTaskPools()[this.getTaskStartPoolId() + this.getShowCount()] ?? [],
    );
  }

  /**
   * Whether a task on the page can be claimed. Tasks of other rounds don't count, because they can't be
   * claimed there.
   */
  isTaskRed() {
    const isOpen = this.isOpen();
    const isWaiting = ({ ID }: TaskRow) => GameDataTask.isClaimable(ID);
    return (isOpen || this.isNewHand) && this.getTasks().some(isWaiting);
  }
}

export class DrawHeroWeekActivity extends DrawWeekActivity {
  override activityType = ActivityType.DRAW_HERO_WEEK;
  override gOpenId = 12021;
  override readonly normalCfg = {
    freepos: "DrawHeroWeek",
    storeID: 7,
    lock: SystemTargetType.DrawHeroWeek,
    taskType: TaskType.DrawHeroWeek,
  };
  override readonly newHandCfg = {
    freepos: "NewHandDrawHeroWeek",
    storeID: 17,
    lock: "",
    taskType: TaskType.NewHandDrawHeroWeek,
  };
  override readonly redPointEvent = GameEventType.DRAW_HERO_WEEK_REDPOINT;
  override readonly taskListEvent = GameEventType.DRAW_HERO_WEEK_TASK_LIST;
  override readonly storeListEvent = GameEventType.DRAW_HERO_WEEK_STORE_LIST;
  protected override readonly mainWindow = "draw_hero_week_main_window";

  override init() {
    super.init();
    const notify = () => Notifier.trigger(this.taskListEvent);
    register_handler("GameRoleDrawManager", "ShowCount", notify);
    register_handler("GameNewHandRoleDrawManager", "ShowCount", notify);
  }

  override getNewManager() {
    return GameDataPlayer.getGamePlayer().ActivityManager.NewHandRoleDrawMgr;
  }

  /** Current round of the player, 0-based. After the last round, this remains the last one. */
  override getShowCount() {
    if (this.isNewHand) return this.getNewManager()?.ShowCount ?? 0;
    const round = GameDataPlayer.getGamePlayer().RoleDrawManager.ShowCount || 0;
    return round >= this.getTaskMaxCount() ? Math.max(0, round - 1) : round;
  }
}

export class DiamondDrawWeekActivity extends DrawWeekActivity {
  override activityType = ActivityType.DIAMOND_DRAW_WEEK;
  override gOpenId = 12031;
  override readonly normalCfg = {
    freepos: "DiamondDrawWeek",
    storeID: 8,
    lock: SystemTargetType.DiamondDrawWeek,
    taskType: TaskType.DiamondDrawWeek,
  };
  override readonly newHandCfg = {
    freepos: "NewHandDiamondDrawWeek",
    storeID: 18,
    lock: "",
    taskType: TaskType.NewHandDiamondDrawWeek,
  };
  override readonly redPointEvent = GameEventType.DIAMOND_DRAW_WEEK_REDPOINT;
  override readonly taskListEvent = GameEventType.DIAMOND_DRAW_WEEK_TASK_LIST;
  override readonly storeListEvent = GameEventType.DIAMOND_DRAW_WEEK_STORE_LIST;
  protected override readonly mainWindow = "diamond_draw_week_main_window";

  override init() {
    super.init();
    register_handler("GameSummonWeekManager", "ShowCount", () => Notifier.trigger(this.taskListEvent));
  }

  override getNewManager() {
    return GameDataPlayer.getGamePlayer().ActivityManager.NewHandSummonWeekMgr;
  }

  override getShowCount() {
    return this.isNewHand ? 0 : GameDataPlayer.getGamePlayer().SummonWeekManager.ShowCount || 0;
  }
}

/** Only tells whether the variant for new players is running. `DrawHeroWeekData` does the rest. */
export class NewHandDrawHeroWeekActivity extends DrawHeroWeekActivity {
  override isOpen() {
    return this.isRunningNow() && this.isNewHand;
  }
}

export class NewHandDiamondDrawWeekActivity extends DiamondDrawWeekActivity {
  override isOpen() {
    return this.isRunningNow() && this.isNewHand;
  }
}

export const DrawHeroWeekData = new DrawHeroWeekActivity();
export const NewHandDrawHeroWeekData = new NewHandDrawHeroWeekActivity();
export const DiamondDrawWeekData = new DiamondDrawWeekActivity();
export const NewHandDiamondDrawWeekData = new NewHandDiamondDrawWeekActivity();

const weeks = { DrawHeroWeekData, NewHandDrawHeroWeekData, DiamondDrawWeekData, NewHandDiamondDrawWeekData };

for (const [name, data] of Object.entries(weeks)) bus.setModule(name as keyof BusinessModules, data as never);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    DrawHeroWeekData: DrawHeroWeekActivity;
    NewHandDrawHeroWeekData: NewHandDrawHeroWeekActivity;
    DiamondDrawWeekData: DiamondDrawWeekActivity;
    NewHandDiamondDrawWeekData: NewHandDiamondDrawWeekActivity;
  }
}
