import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { host } from "#engine/host";
import { net } from "#engine/net";
import { callGame } from "#phone_app/call_game";
import "#scripts/client_core/main";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { AndSDK } from "#scripts/client_core/phone/and_sdk";
import { isIdentityNumber } from "#scripts/client_core/phone/real_name";
import { readPrice } from "#scripts/client_core/phone/store_price";
import type { LoginData } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { advanceTime, clock } from "./scripted_connections";

const { SystemInfo, UserInfo, Storage, UIUtils, Device } = core;
const SDK = core.SDK as AndSDK;
const owner = {};
/** Calls to the app, except those that only report something. */
let hostCalls: unknown[][];
let openedWindows: ViewRequest[];
let boxes: { content: string; btns?: { content: string; callback?(): void }[] }[];
const tip = vi.fn();
const showMessageBox = (options: (typeof boxes)[0]) => boxes.push(options);

const loginResponse = {
  userId: 7,
  token: "t1",
  authorCode: "a1",
  tcpsrv: { ip: "10.0.0.5", port: 8080, wsport: 8081 },
};

beforeEach(() => {
  hostCalls = [];
  openedWindows = [];
  boxes = [];
  vi.clearAllMocks();
  vi.spyOn(host, "call").mockImplementation((_type, method, ...texts) => {
    if (!["nativeGA", "appsflyer", "firebaseAnalytics", "nativeLog"].includes(method))
      hostCalls.push([method, ...texts]);
  });
  vi.spyOn(Log, "e").mockReturnValue();
  vi.spyOn(UIUtils, "showTip").mockImplementation(tip);
  Object.assign(UIUtils, { msgBox: showMessageBox });
  Notifier.listen(FrameEvent.VIEW_EVENT, (request) => openedWindows.push(request), owner);
  Object.assign(SystemInfo, { loginUrl: "http://login/", useMessagePack: false, webSocketUrl: "" });
});

afterEach(() => {
  SDK.onLoginResult();
  SDK.payingState = 0;
  SDK.surveyInfo = undefined;
  SDK._showAuthenticate = false;
  Object.assign(SystemInfo, {
    surveySwitch: 0,
    coverClearToken: 0,
    loadBalanceServerUrls: [],
    isSuperLogin: false,
  });
  Notifier.ignoreScope(owner);
  vi.restoreAllMocks();
});

describe("a login", () => {
  const onEvent = vi.fn();
  const events = ["ON_START_LOGIN", "SDK_LOGIN_SUCCESS", "NATIVE_SDK_LOGIN_FAIL", "ON_LOGIN_END"] as const;

  beforeEach(() => {
    for (const event of events) Notifier.listen(FrameEvent[event], () => onEvent(event), owner);
  });

  function startLogin() {
    SDK.loginGame(
      () => onEvent("success"),
      () => onEvent("error"),
    );
    SDK.login(null, "guest");
  }
  const getEvents = () => onEvent.mock.calls.flat().slice(1);

  it("ends once, and has been processed before its listeners are notified", () => {
    startLogin();
    SDK.login(null, "google");
    expect(hostCalls).toEqual([["loginHwGuest"]]);
    SDK.onLoginResult(loginResponse);
    expect(getEvents()).toEqual(["SDK_LOGIN_SUCCESS", "success", "ON_LOGIN_END"]);
    expect(UserInfo.userId).toBe(7);
    expect(SystemInfo.webSocketUrl).toBe("ws://10.0.0.5:8081/");
    SDK.onLoginFail();
    expect(getEvents().filter((name) => ["success", "error"].includes(name))).toEqual(["success"]);
    SDK.login();
    expect(hostCalls.at(-1)?.[0]).toBe("loginByToken");
  });

  it.each([
    ["refused", { ret: 1 }, ""],
    ["without an account", { ...loginResponse, userId: 0 }, ""],
    ["answered with an empty record", {}, "old"],
    ["answered with undefined", undefined, "old"],
    ["answered with null", null, "old"],
    [
      "interrupted by an error",
      { ...loginResponse, tcpsrv: { ip: null as unknown as string, port: 1 } },
      "t1",
    ],
  ])("that is %s fails, and only deletes a token that is invalid", (_case, response, token) => {
    Storage.setSecret("android_storage_token", "old");
    startLogin();
    SDK.onLoginResult(response as LoginData);
    expect(getEvents()).toEqual(["NATIVE_SDK_LOGIN_FAIL", "error"]);
    SDK.getToken();
    expect(UserInfo.token).toBe(token);
  });

  it("succeeds even if the caller's callback throws an error", () => {
    const failed = vi.fn();
    SDK.loginGame(() => {
      throw new Error("on purpose");
    }, failed);
    SDK.login(null, "guest");
    SDK.onLoginResult({ ...loginResponse, userId: undefined, userID: 8 });
    expect(failed).toHaveBeenCalledTimes(0);
    expect(UserInfo.userId).toBe(8);
  });

  it.each([
    [undefined, "loginByToken", "t1"],
    ["google", "loginHwGoogle"],
    ["ziyunying", "loginHwGoogle"],
    ["facebook", "loginHwFacebook"],
    ["yidun", "loginByToken", "t1"],
  ] as const)("by %s calls %s in the app", (loginMethod, ...call) => {
    SystemInfo.autoTokenLogin = "1";
    Storage.setSecret("android_storage_token", "t1");
    SDK.getToken();
    SDK.login(null, loginMethod);
    expect(hostCalls).toEqual([call]);
  });

  it("never stores its token openly, and only uses it for its own address", () => {
    SDK.onLoginResult(loginResponse);
    expect(Storage.getItem("android_storage_token")).toBeUndefined();
    SystemInfo.coverClearToken = 1;
    SDK.getToken();
    expect(UserInfo.token).toBe("t1");
    SystemInfo.loginUrl = "http://other/";
    SDK.getToken();
    expect(UserInfo.token).toBe("");
    expect(Storage.getSecret("android_storage_token")).toBe("");
  });

  it("leaves the choice of the game server to the lobby if there is load balancing", () => {
    SystemInfo.loadBalanceServerUrls = ["http://login/"];
    SDK.onLoginResult(loginResponse);
    expect(SystemInfo.webSocketUrl).toBe("");
  });

  it.each([
    [{ ip: "10.0.0.5", port: 80, wsport: 0 }, false, "ws://10.0.0.5:80/"],
    [{ ip: "255.01.00.9", port: 80 }, true, "ws://255.01.00.9:80/?base64=0&mask=0&binary=1"],
    [{ ip: "256.1.1.1", port: 80 }, false, "wss://256.1.1.1:80/"],
    [{ ip: "010.1.1.1", port: 80 }, false, "wss://010.1.1.1:80/"],
    [{ ip: "game.server", port: 80, wsport: 81 }, false, "wss://game.server:81/"],
  ])("finds the game server %o", (tcpsrv, useMessagePack, address) => {
    SystemInfo.useMessagePack = useMessagePack;
    SDK.initWebSocketUrl({ tcpsrv });
    SDK.initWebSocketUrl({});
    expect(SystemInfo.webSocketUrl).toBe(address);
  });

  it("by a tester uses the account service", async () => {
    Object.assign(SystemInfo, {
      isSuperLogin: true,
      superLogin: { userId: 9, password: "p&w" },
      clientId: "c",
    });
    const send = vi.spyOn(net, "send");
    const respond = (text: string) => send.mockResolvedValueOnce({ status: 200, statusText: "", text });
    respond(JSON.stringify({ result: { ...loginResponse, userId: 9 } }));
    startLogin();
    await vi.waitFor(() => expect(getEvents()).toContain("success"));
    expect(send.mock.calls[0][0]).toBe(
      "http://login/open/v6/user/LoginByUserIdPasswd?userId=9&password=p%26w&appId=9999&clientId=c&imei=null",
    );
    onEvent.mockClear();
    respond('{"ret":1}');
    startLogin();
    await vi.waitFor(() => expect(getEvents()).toEqual(["NATIVE_SDK_LOGIN_FAIL", "error"]));
  });
});

it("a logout notifies its listeners, then restarts the game", () => {
  const events: string[] = [];
  Notifier.listen(FrameEvent.ON_ACCOUNT_LOGOUT, () => events.push("logout"), owner);
  const restart = vi.spyOn(Device, "restartMiniProgram").mockReturnValue();
  Storage.setSecret("android_storage_token", "t1");
  SDK.logoutAccount(false);
  expect(hostCalls).toEqual([]);
  expect(Storage.getSecret("android_storage_token")).toBe("t1");
  expect(events).toEqual(["logout"]);
  advanceTime(0.9);
  expect(restart).not.toHaveBeenCalled();
  SDK.logoutAccount();
  advanceTime(1);
  expect(hostCalls).toEqual([["logoutAccount"]]);
  expect(Storage.getSecret("android_storage_token")).toBe("");
  expect(restart).toHaveBeenCalledOnce();
});

it("an account is deleted on a web page, which identifies it by a signature", () => {
  const openUrl = vi.spyOn(Device, "openUrl").mockReturnValue();
  const account = { channel: "x", clientId: "a b", gameId: 2, cloudId: 3, logoffGameName: "g" };
  Object.assign(SystemInfo, { ...account, logoffUrl: "http://page/", logoffSalt: "&salt" });
  Object.assign(UserInfo, { userId: 7, roleId: 8, token: "t&1" });
  SDK.logoff();
  const { search, searchParams } = new URL(openUrl.mock.calls[0][0].url);
  expect(search).toMatch(
    /^\?sdkurl=http%3A%2F%2Flogin&appid=2&clientid=a%20b&uid=7&roleid=8&gameid=2&cloudid=3&/,
  );
  expect(searchParams.get("vksdktoken")).toBe("t&1");
  const raw =
    "appid=2&certification=0&clientid=a b&cloudid=3&gameid=2&gamename=g&ischannel=0&roleid=8&sdkurl=http://login&uid=7&vksdktoken=t&1";
  expect(searchParams.get("sign")).toBe(core.EncodeDecode.hex_md5(`${raw}&salt`));
  SDK.surveyInfo = { verified: 1 };
  SDK.logoff();
  expect(openUrl.mock.calls[1][0].url).toContain("&certification=1&");
  SystemInfo.channel = "hwGoogle";
});

describe("a payment", () => {
  const product = { productId: "gem", price: 1.1, us_price: 0.99, displayName: "Gems" };

  beforeEach(() => {
    vi.spyOn(core.I18N, "getCfgString").mockImplementation((text) => `${text} `);
  });

  it.each([
    ["paid", () => SDK.onPayResponse({ errCode: "0", errStr: "" }), []],
    ["refused", () => SDK.onPayResponse({ errCode: 1, errStr: "No money" }), [["No money"]]],
    ["granted by the server", () => (SDK.payingState = 0), []],
    ["never answered", () => advanceTime(10), []],
  ])("that is %s allows the next one", (_case, end, tips) => {
    UserInfo.roleId = 8;
    SDK.createOrder(product, { extraProdId: "extra" });
    SDK.createOrder(product);
    expect(hostCalls).toEqual([["getPayReq", "gem", "0.99", "Gems", "1", "extra", "roleId:8"]]);
    expect(openedWindows.map(({ action }) => action)).toEqual(["hide", "show"]);
    end();
    expect(SDK.getPayingState()).toBe(0);
    expect(tip.mock.calls).toEqual(tips);
    expect(openedWindows.at(-1)).toEqual({ action: "hide", name: "loading_window" });
    openedWindows.length = 0;
    advanceTime(10);
    expect(openedWindows, "the loading window does not change afterwards").toEqual([]);
    SDK.createOrder(product);
    expect(hostCalls).toHaveLength(2);
  });

  it("can offer several payment methods", () => {
    SDK.onSelectPayType({ 1: "wx" });
    SDK.setPayType("wx");
    expect(openedWindows).toEqual([{ action: "show", name: "native_select_pay", param: { 1: "wx" } }]);
    expect(hostCalls).toEqual([["setPayType", "wx"]]);
  });

  it.each([
    [{ charge_limited_code: 30301 }, /未满8周岁/],
    [{ charge_limited_code: "0", pay_limit: 109 }, /^您的充值超过了限额$/],
    [{ charge_limited_code: 0, remaining_charge: 109 }, /^您的充值超过了限额$/],
    [{ charge_limited_code: 0, pay_limit: 110, remaining_charge: 110 }, undefined],
  ])("by a minor with %o is refused: %s", (limits, text) => {
    SystemInfo.surveySwitch = 1;
    SDK.onFreshSurveyInfo({ user_id: 7, verified: 1, login_limited_code: 0, ...limits });
    SDK.createOrder(product);
    expect([boxes.length, hostCalls.length]).toEqual(text ? [1, 0] : [0, 1]);
    if (text) expect(boxes[0].content).toMatch(text);
  });

  it("shows the store's own prices, including those from the last session", () => {
    SDK.queryProductsDetail();
    SDK.onQueryAllProductDetails([{ ourProductId: "gem", price: "4,99 €" }]);
    SDK.queryProductsDetail();
    expect(hostCalls).toEqual([["queryAllProductDetail"]]);
    SDK.onQueryAllProductDetails();
    expect(SDK.getProductDetailByProductId("gem")).toEqual({ price: 4.99, symbol: "€" });
    expect(SDK.getProductDetailByProductId("other")).toBeUndefined();
  });
});

it.each([
  ["US$4.99", 4.99, "$"],
  ["4,99 €", 4.99, "€"],
  ["$1,234.00", 1234, "$"],
  ["1.234,50 €", 1234.5, "€"],
  ["1\u202f234,5 ₽", 1234.5, "₽"],
  ["¥1,200", 1200, "¥"],
  ["CHF 12.50", 12.5, "CHF"],
])("reads the price %s", (text, price, symbol) => {
  expect(readPrice(text)).toEqual({ price, symbol });
});

describe("the real-name check", () => {
  const info = { user_id: 7, verified: 1, is_adult: 1, login_limited_code: 0, charge_limited_code: 0 };
  const onLogin = vi.fn();

  beforeEach(() => {
    SystemInfo.surveySwitch = 1;
    SDK.loginGame(onLogin);
  });

  it.each([
    ["first", () => [SDK.onFreshSurveyInfo(info), SDK.onLoginResult(loginResponse)]],
    ["last", () => [SDK.onLoginResult(loginResponse), SDK.onFreshSurveyInfo(info)]],
  ])("may arrive %s, because the login waits for both responses", (_case, arrive) => {
    arrive();
    expect(onLogin).toHaveBeenCalledTimes(1);
    expect(SDK.checkAuthenticationState()).toBe(true);
    expect(SDK.isAdult()).toBe(1);
  });

  it("is requested if it is missing, and again after a refusal", () => {
    SDK.onLoginResult(loginResponse);
    SDK.onFreshSurveyInfo({ ...info, verified: 0 });
    SDK.onFreshSurveyInfo({ ...info, verified: 0 });
    const messageBoxes = openedWindows.filter(({ name }) => name === "msg_box_window");
    expect(onLogin).toHaveBeenCalledTimes(0);
    expect(messageBoxes.length).toBe(1);
    const { btns } = messageBoxes[0].param as (typeof boxes)[0];
    btns?.[0].callback?.();
    SDK.onFreshSurveyInfo({ ...info, verified: 0 });
    btns?.[1].callback?.();
    expect(openedWindows.slice(-2)).toMatchObject([
      { action: "hideAll" },
      { name: "native_authenticate_window" },
    ]);
  });

  it("decides who may play, and admits no player without a code", () => {
    const leave = vi.spyOn(Device, "exitGameProgram").mockReturnValue();
    SDK.onFreshSurveyInfo({ ...info, login_limited_code: undefined });
    expect(SDK.limitLogin).toBe(true);
    expect(boxes).toEqual([]);
    SDK.onLoginResult(loginResponse);
    SDK.onFreshSurveyInfo({ ...info, login_limited_code: "30004" });
    expect(onLogin).toHaveBeenCalledTimes(0);
    expect(boxes.length).toBe(1);
    expect(boxes[0].content).toMatch(/每日20时至21时/);
    boxes[0].btns?.[0].callback?.();
    expect(hostCalls).toEqual([["logoutAccount"]]);
    expect(leave).toHaveBeenCalledTimes(1);
  });

  it.each([
    ["11010519491231002X", true],
    ["11010519491231002x", true],
    ["110105194912310021", false],
    ["1101051949123100", false],
    ["1101051949123I002X", false],
    ["", false],
  ])("accepts the identity number %j: %s", (number, valid) => {
    expect(isIdentityNumber(number)).toBe(valid);
  });
});

it.each([
  [{ code: "0", msg: "" }, ["success", "complete"], undefined],
  [{ code: "1", msg: { result: { code: 4 } } }, ["fail", "complete"], "i18n_12191"],
  [{ code: 1 }, ["fail", "complete"], "failed to bind account!"],
  [{ code: 2 }, ["fail", "complete"], undefined],
])("linking an account ends once if the app responds with %o", (response, ends, text) => {
  const ended: string[] = [];
  const recordEnd = (name: string) => () => ended.push(name);
  UserInfo.snsId = "";
  SDK.bindAccount({
    channel: "google",
    success: recordEnd("success"),
    fail: recordEnd("fail"),
    complete: recordEnd("complete"),
  });
  SDK.onBindResult(response);
  SDK.onBindResult(response);
  expect(hostCalls).toEqual([["bindAccount", "google"]]);
  expect(ended).toEqual(ends);
  expect(tip.mock.calls).toEqual(text ? [[text]] : []);
  // Linking isn't offered again once `snsId` is set.
  expect(Boolean(UserInfo.snsId)).toBe(ends.includes("success"));
});

describe("notifications", () => {
  it("can be allowed in the phone's settings", () => {
    const onResult = vi.fn();
    const modal = vi.spyOn(UIUtils, "showModal").mockReturnValue(undefined);
    const respond = (result: object) => {
      const [options] = modal.mock.lastCall as [{ callback(result: object): void }];
      options.callback(result);
    };
    SDK.checkNotifyAuthor(onResult, true);
    SDK.onCheckNotifyAuthor("0");
    respond({ confirm: true });
    Notifier.trigger(FrameEvent.FRAME_ON_SHOW, {});
    Notifier.trigger(FrameEvent.FRAME_ON_SHOW, {});
    expect(hostCalls.map(([method]) => method)).toEqual([
      "checkNotifyAuthor",
      "jumpToSystemSetting",
      "checkNotifyAuthor",
    ]);
    SDK.onCheckNotifyAuthor("1");
    SDK.onCheckNotifyAuthor("1");
    expect(onResult.mock.calls).toEqual([[1]]);
    SDK.checkNotifyAuthor(onResult, true);
    SDK.onCheckNotifyAuthor("0");
    respond({ cancel: true });
    expect(onResult.mock.calls).toEqual([[1], [0]]);
  });
});

it("requests the player's location until there is a valid response", async () => {
  const responses = ["{}", "no JSON", '{"ip":"10.0.0.1"}'];
  const send = vi.spyOn(net, "send").mockImplementation(async () => {
    return { status: 200, statusText: "", text: responses.shift() as string };
  });
  const countRequests = async (times: number) => {
    await new Promise((resolve) => setTimeout(resolve));
    expect(send).toHaveBeenCalledTimes(times);
  };
  SDK.requestIPLocInfo();
  await countRequests(1);
  advanceTime(2);
  await countRequests(2);
  advanceTime(9);
  await countRequests(2);
  advanceTime(1);
  await countRequests(3);
  advanceTime(20);
  await countRequests(3);
  expect(SDK.ipLocInfo.ip).toBe("10.0.0.1");
});

describe("the report of a payment", () => {
  const onDropped = vi.fn();
  const sent: string[] = [];
  const getWaitingIds = () => SDK.getCacheOrders()?.map(({ id }) => id);

  beforeEach(() => {
    Storage.removeItem("CACHE_ORDERS");
    sent.length = 0;
    vi.spyOn(SDK, "orderCallFunc").mockImplementation((_url, id) => void sent.push(id));
    Notifier.listen(FrameEvent.ON_ORDER_EXCEPTION, ({ errInfo }) => onDropped(errInfo), owner);
  });

  function checkTwice() {
    SDK.checkCacheOrder(5);
    SDK.checkCacheOrder(5);
    advanceTime(5);
  }

  it("is kept until it is sent, with at most ten waiting, in order", () => {
    for (let id = 0; id <= 10; id++) SDK.recordCacheOrder("http://x/", String(id));
    expect(onDropped.mock.calls).toEqual([["toplimit"]]);
    expect(getWaitingIds()?.length).toBe(10);
    checkTwice();
    checkTwice();
    expect(sent).toEqual(["1", "2"]);
    expect(getWaitingIds()?.slice(-2)).toEqual(["1", "2"]);
    SDK.deleteCacheOrder("http://x/", "2");
    SDK.deleteCacheOrder("http://x/", "unknown");
    expect(getWaitingIds()?.slice(-2)).toEqual(["10", "1"]);
  });

  it("is sent again after a failure, and given up after five", () => {
    SDK.recordCacheOrder("http://x/", "a");
    for (let failure = 1; failure <= 6; failure++) SDK.checkFailCacheOrder("http://x/", "a", "busy");
    expect(sent.length).toBe(5);
    expect(onDropped.mock.calls).toEqual([["busy"]]);
  });

  it("expires after a week", () => {
    SDK.recordCacheOrder("http://x/", "old");
    clock.advance(1000);
    SDK.recordCacheOrder("http://x/", "new");
    clock.advance((7 * 24 * 3600 - 6) * 1000);
    checkTwice();
    expect(onDropped.mock.calls).toEqual([["expire"]]);
    expect(sent).toEqual(["new"]);
    clock.advance(10_000);
    checkTwice();
    checkTwice();
    expect(getWaitingIds()).toEqual([]);
    expect(sent).toEqual(["new"]);
  });

  it("is ignored if it can't be read", () => {
    Storage.setItem("CACHE_ORDERS", "{broken");
    checkTwice();
    SDK.recordCacheOrder("http://x/", "a");
    expect(sent).toEqual([]);
    expect(getWaitingIds()).toEqual(["a"]);
  });
});

it("log lines reach the app, at most one per tag within a moment", () => {
  vi.mocked(Log.e).mockRestore();
  vi.spyOn(console, "error").mockReturnValue();
  const getLoggedLines = () =>
    vi.mocked(host.call).mock.calls.flatMap(([, method, text]) => (method === "nativeLog" ? text : []));
  const write = () => {
    Log.d("[Hall]", "opened");
    Log.d("[Hall]", "closed");
    clock.advance(5);
    Log.d("[Hall]", "x".repeat(400));
  };
  Object.assign(SystemInfo, { appVersion: "14", buglyLogVer: 15 });
  UserInfo.userId = 7;
  clock.advance(1000);
  write();
  expect(getLoggedLines()).toEqual([]);
  SystemInfo.appVersion = "15";
  write();
  expect(getLoggedLines()).toEqual(["7 [Hall] opened", `7 [Hall] ${"x".repeat(290 - 8)}`]);
  Log.setTagLevel("[Hall]", 0);
  clock.advance(1000);
  write();
  Log.tagLevels.delete("[Hall]");
  SystemInfo.appVersion = "";
  expect(getLoggedLines()).toHaveLength(2);
});

it("responses of the app reach the callers that wait for them", () => {
  const rewarded = vi.fn();
  const share = { isShare: true, shareSuccess: false, handleSNSShare: vi.fn() };
  core.subModules.set("Share", share as object);
  core.RewardedAdManager.show({ success: rewarded });
  callGame("onRewardCallback", { code: "0" });
  callGame("onShareCallback", {});
  advanceTime(0.2);
  core.subModules.delete("Share");
  expect(rewarded).toHaveBeenCalledTimes(1);
  expect(share.handleSNSShare).toHaveBeenCalledTimes(1);
  expect(share.shareSuccess).toBe(true);
});

it.each([
  [{ url: "http://new/" }, "http://new/"],
  [{ url: "" }, "http://page/"],
  [undefined, "http://store/"],
])("with the newest version %o, the store opens at %s", (latestVersionInfo, url) => {
  const openUrl = vi.spyOn(Device, "openUrl").mockReturnValue();
  Object.assign(SystemInfo, {
    latestVersionInfo,
    storePageUrl: "http://page/",
    appStoreUrl: "http://store/",
  });
  SDK.goAppStore();
  expect(openUrl.mock.calls).toEqual([[{ url }]]);
});

it("the app reports its system information", () => {
  const callback = vi.fn();
  Notifier.listen(FrameEvent.GET_NATIVE_SYSTEM_INFO, callback, owner);
  SDK.getSystemInfo();
  SDK.onGetSystemInfo({ appVersion: "13", model: "Phone" });
  expect(hostCalls).toEqual([["getSystemInfo"]]);
  expect(callback.mock.calls).toEqual([[true]]);
  expect(SystemInfo.appVersion).toBe("13");
  expect(UserInfo.model).toBe("Phone");
  expect(UserInfo.brand).toBe("unknown");
  hostCalls = [];
  SystemInfo.showAIHelpVer = 14;
  Notifier.trigger(FrameEvent.GAME_PLAYER_INIT);
  expect(hostCalls).toEqual([]);
  SystemInfo.appVersion = "14";
  Object.assign(UserInfo, { userId: 7, userName: "Ann", serverId: 3 });
  Notifier.trigger(FrameEvent.GAME_PLAYER_INIT);
  const [[method, text]] = hostCalls;
  expect(method).toBe("SetAIHelpUserInfo");
  expect(JSON.parse(String(text))).toEqual({
    userId: "7",
    userName: "Ann",
    serverId: "3",
    userTags: "",
    customDataJson: "",
  });
});
