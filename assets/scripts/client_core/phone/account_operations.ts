import type { GARecord } from "#scripts/client_core/reports/ga_log";
import { createUnsupportedService } from "./unsupported_service";
import type { LoginData } from "./user_info";

/** Fields of a shop product that the store needs. */
export interface StoreProduct {
  productId: string;
  price: number | string;
  us_price: number | string;
  /** Text key of the product's name. */
  displayName: string;
}

/** Price that the store asks for a product. */
export interface StorePrice {
  price: number;
  /** Currency symbol. */
  symbol: string;
}

/** Ways to sign in. The default is the stored token. */
export type LoginMethod = "token" | "guest" | "facebook" | "google" | "ziyunying" | "yidun";

/** Reason of a failed login: the account is stored on this device, but can't be read right now. */
export const UNREADABLE_ACCOUNT = "unreadable account";

/** Request to add a way to sign in, or to change it. `complete` is called after either outcome. */
export interface BindRequest {
  channel: string;
  success?(result: { code: number | string; msg: unknown }): void;
  fail?(result: { errCode: number | string; errMsg: unknown }): void;
  complete?(): void;
}

/**
 * Operations that the game calls on the account service, and callbacks for the phone app. Each platform
 * implements those that it supports.
 */
export interface AccountOperations {
  login(callback?: unknown, method?: LoginMethod | null): void;
  checkSNSSession(): void;
  loginSNS(success: () => void, fail?: (...reasons: unknown[]) => void): void;
  loginGame(success?: () => void, error?: (reason?: string) => void, ban?: () => void): void;
  continueLoginGame(): void;
  checkUpLoadOnce(): void;
  getToken(): void;
  sendLoginJSB(method: string): void;
  onLoginResult(result?: LoginData): void;
  onLoginSuccess(record: LoginData): void;
  onLoginFail(result?: unknown): void;
  onLoginOut(): void;
  logoutAccount(clearToken?: boolean): void;

  initWebSocketUrl(record: Pick<LoginData, "tcpsrv">): void;
  requestIPLocInfo(): void;
  initSDK(): void;
  getSystemInfo(): void;
  uploadUserInfo(info: unknown): void;
  uploadInfo(info: unknown): void;
  logoff(): void;
  setInfoToChannel(kind: string): void;
  nativeGA(record: GARecord): void;
  setThirdBILog(record: unknown): void;
  reportRoleData(kind: string): void;
  checkForceUpdate(): void;

  createOrder(product: StoreProduct, extra?: { extraProdId?: string }): void;
  payWithCustomer(product: unknown): void;
  payWithMoney(product: unknown): void;
  orderCallFunc(url: string, id: string): void;
  cancelOrder(): void;
  onPayResponse(response: { errCode: number | string; errStr?: string }): void;
  onPaySuccess(text?: string): void;
  onPayFail(text?: string): void;
  setPayType(type: string): void;
  setChargeToChannel(product: unknown): void;
  onQueryAllProductDetails(list?: unknown): void;
  getProductDetailByProductId(id: string): StorePrice | undefined;

  checkAuthenticationID(number: string): boolean;
  checkAuthenticationState(): boolean;
  isAdult(): number;
  checkLoginLimit(): void;
  checkChargeLimit(): void;
  checkForceLogout(): void;
  setRealNameAuthentication(number: string, name: string): void;
  showAuthenticateWindow(): void;
  onFreshSurveyInfo(info: unknown): void;
  onSurveyResult(result: unknown): void;

  bindAccount(request: BindRequest): void;
  changeAccount(request: BindRequest): void;
  changeAccountCancleLog(token: string): void;
  requestLoginPhoneCode(): void;

  checkNotifyAuthor(callback: (allowed: 0 | 1) => void, apply?: boolean): void;
  checkIsNotification(): void;
}

type Operation = keyof AccountOperations;

/** Operations that only log the call if the platform doesn't implement them. */
const MISSING_OPERATIONS: Operation[] = [
  "login",
  "checkSNSSession",
  "loginSNS",
  "loginGame",
  "continueLoginGame",
  "checkUpLoadOnce",
  "initWebSocketUrl",
  "requestIPLocInfo",
  "initSDK",
  "getSystemInfo",
  "uploadUserInfo",
  "uploadInfo",
  "logoff",
  "createOrder",
  "payWithCustomer",
  "payWithMoney",
  "orderCallFunc",
  "cancelOrder",
];

const DEFAULT_RETURN_VALUES: { [Name in Operation]?: boolean | number | undefined } = {
  getToken: undefined,
  sendLoginJSB: undefined,
  onLoginResult: undefined,
  onLoginSuccess: undefined,
  onLoginFail: undefined,
  onLoginOut: undefined,
  logoutAccount: undefined,
  setInfoToChannel: undefined,
  nativeGA: undefined,
  setThirdBILog: undefined,
  reportRoleData: undefined,
  checkForceUpdate: undefined,
  onPayResponse: undefined,
  onPaySuccess: undefined,
  onPayFail: undefined,
  setPayType: undefined,
  setChargeToChannel: undefined,
  onQueryAllProductDetails: undefined,
  getProductDetailByProductId: undefined,
  checkAuthenticationID: true,
  checkAuthenticationState: true,
  isAdult: 0,
  checkLoginLimit: undefined,
  checkChargeLimit: undefined,
  checkForceLogout: undefined,
  setRealNameAuthentication: undefined,
  showAuthenticateWindow: undefined,
  onFreshSurveyInfo: undefined,
  onSurveyResult: undefined,
  bindAccount: undefined,
  changeAccount: undefined,
  changeAccountCancleLog: undefined,
  requestLoginPhoneCode: undefined,
  checkNotifyAuthor: undefined,
  checkIsNotification: undefined,
};

/**
 * Base of the account service. Operations that a platform doesn't implement do nothing, or return a default.
 */
export const AccountBase = createUnsupportedService(
  "[SDKInterface]",
  MISSING_OPERATIONS,
  DEFAULT_RETURN_VALUES,
) as new () => AccountOperations;
