import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/phone/sdk_event";
import "#scripts/client_core/time/time_scheduler";
import { lateEvent } from "#scripts/client_core/modules/late_events";
import { Const } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { RedDotChecks } from "./red_dot_checks";
import { burstEvents, checksOfLogin, eventsOfChecks } from "./red_dot_events";

type EventCheck = keyof typeof eventsOfChecks;
type Check = Exclude<EventCheck, "onUpdateNum"> | (typeof checksOfLogin)[number] | "checkJuniorWing";

/** Types of items whose count decides about a badge, as the table of items numbers them. */
enum ItemType {
  WingDebris = 16,
  Fashion = 18,
  SeniorWing = 23,
}

/** Keeps the badges of the game current: each is worked out anew when something happens to its feature. */
export class RedDotSystem extends RedDotChecks {
  private static _instance: RedDotSystem | undefined;
  private readonly due = new Set<Check>();

  /** The one tree of badges. The first caller makes it. */
  static getInstance() {
    if (!RedDotSystem._instance) {
      // Kept before the first check: the managers that it asks come here for the tree.
      RedDotSystem._instance = new RedDotSystem();
      RedDotSystem._instance.init();
      RedDotSystem._instance.checkAll();
    }
    return RedDotSystem._instance;
  }

  private constructor() {
    super();
    Notifier.setThrottles(burstEvents.map((name) => GameEventType[name]));
    for (const [check, events] of Object.entries(eventsOfChecks)) {
      for (const name of events) {
        const event = lateEvent(name);
        if (event) Notifier.listen(event, this.listenerOf(check as EventCheck), this);
      }
    }
  }

  checkAll() {
    for (const check of checksOfLogin) this[check]();
  }

  /** The count of an item has changed. */
  onUpdateNum({ itemId, itemType }: { itemId: number; itemType: number }) {
    if (itemId === Const.ITEMS.item_11013001) this.checkSoon("checkRemains");
    if (itemType === ItemType.WingDebris) this.checkSoon("checkJuniorWing");
    else if (itemType === ItemType.Fashion) this.checkSoon("checkFashion");
    else if (itemType === ItemType.SeniorWing) this.checkSoon("checkSeniorWing");
  }

  updateLock() {
    this.checkOneKey();
    this.checkMount();
  }

  /** These come and go with the time of the day. */
  checkHourlyRed() {
    this.checkGuildBossDay();
    this.checkChampionship();
    this.checkMineChampionships();
    this.checkPVPArena();
    this.checkVipRed();
  }

  /** Whoever asks between two frames hears what holds now. */
  override getRedDot(key: string) {
    this.checkDue();
    return super.getRedDot(key);
  }

  private listenerOf(check: EventCheck) {
    return check === "onUpdateNum" ? this.onUpdateNum : () => this.checkSoon(check);
  }

  /** One answer of the server may change hundreds of entries: whatever they concern is looked at once, a frame later. */
  private checkSoon(check: Check) {
    if (this.due.size === 0) scheduler.once(this, this.checkDue);
    this.due.add(check);
  }

  private checkDue() {
    const checks = [...this.due];
    this.due.clear();
    for (const check of checks) this[check]();
  }
}
