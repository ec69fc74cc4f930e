import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { core } from "#scripts/client_core/modules/core_module";
import { HTTP } from "#scripts/client_core/network/http";
import { Log } from "#scripts/client_core/reports/log";
import { OrderNotices } from "./order_notices";
import "./sdk_event";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { createTestLogin } from "./test_account";
import type { LoginData } from "./user_info";

const TAG = "[SDKInterface]";

/** Default number of seconds after which a payment without a response no longer blocks the next one. */
const DEFAULT_PAYMENT_SECONDS = 5;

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

/** Signs the player in and handles payments. The only instance is `core.SDK`. */
export class AccountSDK extends OrderNotices {
  ipLocInfo: Location = {};
  isLogout: boolean | undefined;
  logoutState = 0;
  storage_token = "";
  storage_version = "storage_version";
  private _payingState = 0;

  constructor() {
    super();
    core.setModule("SDK", this);
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, this.onShow, this);
  }

  onShow() {
    this.checkIsNotification();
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

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AccountSwitches {}
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SDK: AccountSDK;
  }
}
