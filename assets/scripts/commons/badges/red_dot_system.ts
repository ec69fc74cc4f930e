import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/phone/sdk_event";
import "#scripts/client_core/time/time_scheduler";
import { findLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { RedDotChecks } from "./red_dot_checks";
import { eventsByCheck, loginChecks, throttledEvents } from "./red_dot_events";

type EventCheck = keyof typeof eventsByCheck;
type Check = Exclude<EventCheck, "onUpdateNum"> | (typeof loginChecks)[number] | "checkJuniorWing";

/** Item types whose counts affect badges, as numbered in the item table. */
enum ItemType {
  WingDebris = 16,
  Fashion = 18,
  SeniorWing = 23,
}

/** Keeps all badges up to date: each is checked again after an event of its feature. */
export class RedDotSystem extends RedDotChecks {
  private static _instance: RedDotSystem | undefined;
  private readonly pendingChecks = new Set<Check>();

  /** Returns the single instance. The first call creates it. */
  static getInstance() {
    if (!RedDotSystem._instance) {
      // Stored before the first checks run, because the managers that they call use `getInstance` as well.
      RedDotSystem._instance = new RedDotSystem();
      RedDotSystem._instance.init();
      RedDotSystem._instance.checkAll();
    }
    return RedDotSystem._instance;
  }

  private constructor() {
    super();
    Notifier.setThrottles(throttledEvents.map((name) => GameEventType[name]));
    for (const [check, events] of Object.entries(eventsByCheck)) {
      for (const name of events) {
        const event = findLateEvent(name);
        if (event) Notifier.listen(event, this.createListener(check as EventCheck), this);
      }
    }
  }

  checkAll() {
    for (const check of loginChecks) this[check]();
  }

  /** Updates the badges that depend on the count of an item. */
  onUpdateNum({ itemId, itemType }: { itemId: number; itemType: number }) {
    if (itemId === Const.ITEMS.item_11013001) this.scheduleCheck("checkRemains");
    if (itemType === ItemType.WingDebris) this.scheduleCheck("checkJuniorWing");
    else if (itemType === ItemType.Fashion) this.scheduleCheck("checkFashion");
    else if (itemType === ItemType.SeniorWing) this.scheduleCheck("checkSeniorWing");
  }

  updateLock() {
    this.checkOneKey();
    this.checkMount();
  }

  /** Updates the badges that depend on the time of day. */
  checkHourlyRed() {
    this.checkGuildBossDay();
    this.checkChampionship();
    this.checkMineChampionships();
    this.checkPVPArena();
    this.checkVipRed();
  }

  /**
   * Returns the state of a badge. Runs the pending checks first, so that the state is up to date between two
   * frames as well.
   */
  override getRedDot(key: string) {
    this.runPendingChecks();
    return super.getRedDot(key);
  }

  private createListener(check: EventCheck) {
    return check === "onUpdateNum" ? this.onUpdateNum : () => this.scheduleCheck(check);
  }

  /**
   * Runs a check only once, at the latest in the next frame, because one server response may change hundreds
   * of entries.
   */
  private scheduleCheck(check: Check) {
    if (this.pendingChecks.size === 0) scheduler.once(this, this.runPendingChecks);
    this.pendingChecks.add(check);
  }

  private runPendingChecks() {
    const checks = [...this.pendingChecks];
    this.pendingChecks.clear();
    for (const check of checks) this[check]();
  }
}
