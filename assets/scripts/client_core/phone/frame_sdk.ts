import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { core } from "#scripts/client_core/modules/core_module";
import { HTTP } from "#scripts/client_core/network/http";
import { Log } from "#scripts/client_core/reports/log";
import { AccountBase } from "./account_operations";
import "./sdk_event";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_WEEK_SEC } from "#scripts/client_core/time/time_const";
import { Timer } from "#scripts/client_core/time/timer";
import { createTestLogin } from "./test_account";
import type { LoginData } from "./user_info";

const TAG = "[SDKInterface]";

/** Default number of seconds after which a payment without a response no longer blocks the next one. */
const DEFAULT_PAYMENT_SECONDS = 5;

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

/** A player signs in twice: to their account, then to the game. */
export enum SDKLoginStageType {
  SNS = 0,
  Game = 1,
}

/** Approximate location of the device, from the location service. */
export interface Location {
  ip?: string;
  city?: string;
  [field: string]: unknown;
}

@regSysConfig("SDK")
class AccountSwitches {
  IPLocUrl = "";
  appStoreUrl = "";
  /** Store page of the game, used if the notice of a new version doesn't contain one. */
  storePageUrl = "";
  /** Credentials of the testers' account: `authorCode`, `userPwd`, `token`, `jwttoken` and `authInfo`. */
  testAccount: LoginData = {};
}

/**
 * Account service, without the parts that depend on the platform. `AndSDK` adds those. The only instance is
 * `core.SDK`.
 */
export class AccountSDK extends AccountBase {
  ipLocInfo: Location = {};
  isLogout: boolean | undefined;
  logoutState = 0;
  storage_token = "";
  storage_version = "storage_version";
  private _payingState = 0;
  private toUploadOrders: Pick<OrderNotice, "url" | "id">[] = [];

  constructor() {
    super();
    core.setModule("SDK", this);
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, this.onShow, this);
  }

  onShow() {
    this.checkIsNotification();
  }

  // Logins for testers

  /** Signs in with the ID and password from the settings. */
  superLogin() {
    const { userId, password } = SystemInfo.superLogin ?? {};
    const address = `${SystemInfo.loginUrl}open/v6/user/LoginByUserIdPasswd?`;
    const query = (secret: object) =>
      ComUtils.dataToUrlStr({ userId, ...secret, appId: 9999, clientId: SystemInfo.clientId, imei: null });
    Log.d(TAG, "guestLogin:", address + query({}));
    HTTP.request(address + query({ password }), {
      onSuccess: (response) => this.onLoginResult(response?.result),
      onFail: (reason) => this.onLoginFail(reason),
    });
  }

  accountLogin() {
    const result = createTestLogin();
    this.onLoginResult(result);
    return result;
  }

  // Payment

  showLoading(text = "支付中...") {
    Notifier.trigger(FrameEvent.VIEW_EVENT, {
      action: "show",
      name: "loading_window",
      param: { text, showText: true, delay: 2 },
      uiProps: { hideTime: 5, touchEnabled: true },
    });
  }

  closeLoading() {
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hide", name: "loading_window" });
  }

  /** 1 while a payment is in progress. */
  get payingState() {
    return this._payingState;
  }

  set payingState(state: number) {
    this._payingState = state;
    this.closeLoading();
  }

  /**
   * Marks a purchase as in progress and shows the loading window. Both end after a timeout if there is no
   * response.
   */
  changePayingState() {
    if (!SystemInfo.checkBuyingBeforeBuy) return;
    this.payingState = 1;
    Timer.setTimer(this, this.endPaying, SystemInfo.buyingLoadingTime || DEFAULT_PAYMENT_SECONDS, 0);
    this.showLoading("i18n_375");
  }

  getPayingState() {
    return SystemInfo.checkBuyingBeforeBuy ? this.payingState : false;
  }

  private endPaying() {
    // Do nothing if the payment has already ended, because the loading window may be open for another reason.
    if (this.payingState) this.payingState = 0;
  }

  queryProductsDetail() {
    Log.d("queryProductsDetail : ");
  }

  // Notices of payments. They stay on the device until the server has accepted them, but only the last ten, and
  // for a week at most.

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
    storeNotices([...notices, { url, id, failCnt: 1, time: getServerSeconds() }]);
  }

  deleteCacheOrder(url: string, id: string) {
    const notices = this.getCacheOrders() ?? [];
    const at = notices.findIndex((notice) => notice?.url === url && notice.id === id);
    if (at >= 0) storeNotices(notices.filter((_, index) => index !== at));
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
    storeNotices(notices);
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
    storeNotices(oldest ? [...others, oldest] : []);
    if (oldest) this.uploadCacheOrder(oldest.url, oldest.id);
  }

  // Store pages

  markApp() {
    core.Device.openUrl({ url: SystemInfo.markUrl });
  }

  goAppStore() {
    const version = SystemInfo.latestVersionInfo;
    core.Device.openUrl({
      url: version ? version.url || SystemInfo.storePageUrl : SystemInfo.appStoreUrl,
    });
  }
}

/**
 * Returns the server time in seconds; 1 while it is unknown, because a notice without a time counts as
 * expired.
 */
const getServerSeconds = () => core.Time.Server.getServerTime() || 1;

function storeNotices(notices: OrderNotice[]) {
  core.Storage.setItem(ORDERS_KEY, JSON.stringify(notices));
}

function report(errInfo: string, notice: OrderNotice | null) {
  Notifier.trigger(FrameEvent.ON_ORDER_EXCEPTION, { errInfo, orderInfo: JSON.stringify(notice) });
}

const isExpired = (notice: OrderNotice | null) =>
  !notice?.time || getServerSeconds() - notice.time >= TIME_ONE_WEEK_SEC;

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AccountSwitches {}
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SDK: AccountSDK;
  }
}
