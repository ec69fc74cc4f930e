/*
 * Runs the game's own platform calls against a `MockApp` that takes the place of the phone app
 * behind `host.call`, and checks that each operation reports its end exactly once. Callbacks push
 * their names to the shared list `ends`, and `settle` steps the scheduler until that list is long
 * enough, then far beyond, so that a late second end would show up too. The later tests check
 * closing and restarting, the clipboard, the real-name check and ads directly through the
 * responses or stubbed browser objects.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { host } from "#engine/host";
import { scheduler } from "#engine/scheduler";
import { MockApp } from "#phone_app/mock_app";
import type { DialogOptions } from "#phone_app/native_dialog";
import "#scripts/client_core/main";
import { core } from "#scripts/client_core/modules/core_module";
import type { AndSDK } from "#scripts/client_core/phone/and_sdk";
import { Share } from "#scripts/client_core/phone/share";
import { ShareConfig } from "#scripts/client_core/phone/share_config";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { address } from "../support/account_service";
import { PlayerBrowser } from "../support/player_browser";

const SDK = core.SDK as AndSDK;
/** Whether the player agrees to the phone app's questions. */
let agrees: boolean;
let ends: string[];
const recordEnd = (name: string) => () => void ends.push(name);

beforeEach(() => {
  ends = [];
  // Disable this setting, because it makes some shares fail at random, as on real platforms.
  SystemInfo.shareCfgRate = 0;
  for (const level of ["e", "w"] as const) vi.spyOn(Log, level).mockReturnValue();
  vi.spyOn(core.UIUtils, "showTip").mockReturnValue();
  // `agrees` is read when a question is asked, not here, so a test can still set it after this
  // hook has run.
  host.call = new MockApp(async () => Number(agrees)).call;
  for (const name of ["onPaySuccess", "onPayFail"] as const) {
    // The real method has to be bound before `spyOn` replaces it. Otherwise `end` would call the
    // spy, which would call itself forever.
    const end = SDK[name].bind(SDK);
    vi.spyOn(SDK, name).mockImplementation((text) => {
      ends.push(name);
      end(text);
    });
  }
});

afterEach(() => vi.restoreAllMocks());

/**
 * Steps the scheduler until `count` operations have ended, slowly because the account service needs real
 * time. Then skips more time than any timeout takes.
 */
async function settle(count: number) {
  // Each poll adds 0.01 s of game time and comes 2 ms or more after the last, so the game runs at
  // most about five times as fast as real time. Larger steps could let its timeouts pass before
  // the account service has answered.
  await vi.waitUntil(
    () => {
      scheduler.step(0.01);
      // `ends` isn't cleared within a test, so `count` is the total since the test began, not the
      // number of new ends.
      return ends.length >= count;
    },
    { timeout: 15_000, interval: 2 },
  );
  for (let second = 0; second < 60; second++) scheduler.step(1);
  await new Promise(setImmediate);
}

it("warns a guest whose browser forbids all storage that they will have to start again", async () => {
  const messages: string[] = [];
  const ask = async ({ text }: DialogOptions) => {
    messages.push(text);
    return 0;
  };
  host.call = new MockApp(ask).call;
  // This stub makes Vitest remember the real property, so that `unstubAllGlobals` can restore it
  // although the throwing getter then replaces the stub.
  vi.stubGlobal("localStorage", undefined);
  Object.defineProperty(globalThis, "localStorage", {
    get() {
      throw new DOMException("denied", "SecurityError");
    },
  });
  host.call("", "initSDK", JSON.stringify({ loginUrl: address }));
  SDK.loginGame(recordEnd("login"), recordEnd("no login"));
  SDK.login(null, "guest");
  await settle(1);
  vi.unstubAllGlobals();
  expect(ends).toEqual(["login"]);
  expect(messages).toEqual([expect.stringContaining("allow cookies")]);
});

it.each([
  [true, ["login", "onPaySuccess", "video", "share"]],
  [false, ["no login", "onPayFail", "no video", "no share"]],
])("login, payment, video and share end once, for a player who agrees: %s", async (agreed, expected) => {
  agrees = agreed;
  // The second address leads to no account service, so the login of the player who refuses has to
  // end by failing.
  host.call("", "initSDK", JSON.stringify({ loginUrl: agreed ? address : "http://127.0.0.1:1/" }));
  SDK.loginGame(recordEnd("login"), recordEnd("no login"));
  SDK.login(null, "guest");
  await settle(1);
  SDK.createOrder({ productId: "gems_1", price: 1, us_price: 0.99, displayName: "Gems" });
  await settle(2);
  core.RewardedAdManager.show({
    success: recordEnd("video"),
    failed: recordEnd("no video"),
    error: recordEnd("error"),
  });
  await settle(3);
  const shareKey = new ShareConfig("mine", { shareContent: "Come!" });
  Share.start({ shareKey, success: recordEnd("share"), fail: recordEnd("no share") });
  // If the player cancels, there is no response, so wait for the timeout.
  if (!agreed) for (let second = 0; second < 31; second++) scheduler.step(1);
  // Here, 31 s in steps of 0.01 s would take 3,100 polls, or more than 6 s of real time, so the
  // cancelled share's time was skipped in whole seconds before.
  await settle(4);
  expect(ends).toEqual(expected);
  // Both runs expect the same values, because a failed payment or share must not leave its state
  // set either.
  expect(SDK.getPayingState()).toBe(0);
  expect(Share.isShare).toBe(false);
});

it("a closed game waits for the player once on the new page, while one that restarts doesn't", async () => {
  const restart = vi.spyOn(host, "restart").mockReturnValue();
  const call = vi.spyOn(host, "call");
  // The history state, which a tab keeps when its page reloads.
  const tab = { state: null, replaceState: (state: null) => void Object.assign(tab, { state }) };
  vi.stubGlobal("history", tab);
  const countQuestionsAfter = async (end: () => void) => {
    end();
    // A new page starts with fresh variables, so only the history state may tell the next
    // `MockApp` that the game was closed.
    host.restartsAfterExit = false;
    const ask = vi.fn(async () => 0);
    await new MockApp(ask).waitForRestart();
    return ask.mock.calls.length;
  };
  expect(await countQuestionsAfter(() => core.Device.restartOrExitMiniProgram())).toBe(0);
  expect(await countQuestionsAfter(() => core.Device.exitGameProgram())).toBe(1);
  // Nothing was closed this time, so 0 shows that the wait before it has used up the mark in the
  // history state.
  expect(await countQuestionsAfter(() => {})).toBe(0);
  expect(restart).toHaveBeenCalledTimes(2);
  // Both ways to close the game use this command, because phone apps know no other.
  expect(call.mock.calls.map(([, ...texts]) => texts)).toEqual(Array(2).fill(["exitGameProgram", "exit"]));
  vi.unstubAllGlobals();
});

it("copies a text, even on a page without HTTPS", () => {
  const copied: string[] = [];
  const field = { style: {}, value: "", select() {}, setSelectionRange() {}, remove() {} };
  // The field is read at the moment of the copy command, so the text must already be in it by
  // then.
  const execCommand = () => copied.push(field.value);
  vi.stubGlobal("document", { createElement: () => field, body: { append() {} }, execCommand });
  vi.stubGlobal("navigator", {});
  core.Device.setClipboardData({ data: "r123" });
  // The async function pushes its text before it returns, so nothing has to be awaited before the
  // list is compared.
  vi.stubGlobal("navigator", { clipboard: { writeText: async (text: string) => copied.push(text) } });
  core.Device.setClipboardData({ data: "r456" });
  vi.unstubAllGlobals();
  expect(copied).toEqual(["r123", "r456"]);
});

it("requires the real-name check once, and then admits the player", async () => {
  const browser = new PlayerBrowser();
  const { app, call } = browser.openPage();
  app.call("", "initSDK", JSON.stringify({ loginUrl: address, surveySwitch: 1 }));
  const isKnown = async (method: string) => {
    await call(method);
    return browser.responses.find(([callback]) => callback === "onFreshSurveyInfo")?.[1].verified;
  };
  const methods = ["loginHwGuest", "setRealNameAuthentication", "loginHwGuest"];
  const verifiedStates: unknown[] = [];
  // The calls run one after the other, because the third login must see what the second call has
  // stored.
  for (const method of methods) verifiedStates.push(await isKnown(method));
  expect(verifiedStates).toEqual([0, 1, 1]);
});

it("rewards an ad only if it was watched to the end", async () => {
  const browser = new PlayerBrowser();
  const { app, call } = browser.openPage();
  expect(await call("showAD", "show")).toEqual(["onRewardCallback", { code: "0" }]);
  browser.answer = false;
  expect(await call("showAD", "show")).toEqual(["onRewardCallback", { code: "1" }]);
  browser.answer = true;
  expect((await call("shareNative", "{}"))[0]).toBe("onShareCallback");
  // No response is expected here. The line only shows that a log call with two texts doesn't
  // throw.
  app.call("", "nativeLog", "a line", "debug");
});
