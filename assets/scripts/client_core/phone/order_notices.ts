import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { TIME_ONE_WEEK_SEC } from "#scripts/client_core/time/time_const";
import { Timer } from "#scripts/client_core/time/timer";
import { AccountBase } from "./account_operations";

/** Notice of a payment that the server hasn't accepted yet. */
interface OrderNotice {
  url: string;
  id: string;
  /** Number of failed attempts to send the notice, plus 1. */
  failCnt: number;
  /** Server time of its creation, in seconds. */
  time: number;
}

const ORDERS_KEY = "CACHE_ORDERS";
const MAX_NOTICES = 10;
/**
 * Before this attempt to send a notice, its failures are reported. If the attempt fails too, the notice waits
 * for the next check.
 */
const REPORTED_ATTEMPT = 6;

/**
 * Returns the server time in seconds; 1 while it is unknown, because a notice without a time counts as
 * expired.
 */
const getServerSeconds = () => core.Time.Server.getServerTime() || 1;

function report(errInfo: string, notice: OrderNotice | null) {
  Notifier.trigger(FrameEvent.ON_ORDER_EXCEPTION, { errInfo, orderInfo: JSON.stringify(notice) });
}

const isExpired = (notice: OrderNotice | null) =>
  !notice?.time || getServerSeconds() - notice.time >= TIME_ONE_WEEK_SEC;

/**
 * Keeps notices of payments on the device until the server has accepted them, but only the last ten, and for
 * a week at most.
 */
export class OrderNotices extends AccountBase {
  private toUploadOrders: Pick<OrderNotice, "url" | "id">[] = [];

  getCacheOrders(): OrderNotice[] | undefined {
    try {
      const list = JSON.parse(core.Storage.getItem(ORDERS_KEY, ""));
      return Array.isArray(list) ? list : undefined;
    } catch {
      return undefined;
    }
  }

  recordCacheOrder(url: string, id: string) {
    const notices = this.getCacheOrders() ?? [];
    const dropped = notices.length >= MAX_NOTICES ? notices.shift() : undefined;
    if (dropped) report("toplimit", dropped);
    this.storeNotices([...notices, { url, id, failCnt: 1, time: getServerSeconds() }]);
  }

  deleteCacheOrder(url: string, id: string) {
    const notices = this.getCacheOrders() ?? [];
    const at = notices.findIndex((notice) => notice?.url === url && notice.id === id);
    if (at >= 0) this.storeNotices(notices.filter((_, index) => index !== at));
  }

  /** Queues a notice, and sends the next one in the queue. */
  uploadCacheOrder(url: string, id: string, first = false) {
    if (!url || !id) return;
    if (first) this.toUploadOrders.unshift({ url, id });
    else this.toUploadOrders.push({ url, id });
    const next = this.toUploadOrders.shift();
    if (next) this.orderCallFunc(next.url, next.id);
  }

  checkFailCacheOrder(url: string, id: string, errInfo: string) {
    const notices = this.getCacheOrders() ?? [];
    const notice = notices.find((other) => other?.url === url && other.id === id);
    if (!notice?.failCnt) return;
    notice.failCnt++;
    this.storeNotices(notices);
    if (notice.failCnt === REPORTED_ATTEMPT) report(errInfo, notice);
    if (notice.failCnt <= REPORTED_ATTEMPT) this.uploadCacheOrder(url, id, true);
  }

  /** Sends one stored notice after `delay` seconds. The next check sends the next one. */
  checkCacheOrder(delay: number) {
    if (!Timer.isScheduledTimer(this, this.sendOldestOrder)) {
      Timer.setTimer(this, this.sendOldestOrder, delay, 0);
    }
  }

  private sendOldestOrder() {
    const notices = this.getCacheOrders();
    if (!notices) return;
    for (const notice of notices.filter(isExpired).reverse()) report("expire", notice);
    const [oldest, ...others] = notices.filter((notice) => !isExpired(notice));
    // Move it to the end, so that the next check sends another one.
    this.storeNotices(oldest ? [...others, oldest] : []);
    if (oldest) this.uploadCacheOrder(oldest.url, oldest.id);
  }

  private storeNotices(notices: OrderNotice[]) {
    core.Storage.setItem(ORDERS_KEY, JSON.stringify(notices));
  }
}
