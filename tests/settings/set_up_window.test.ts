import { beforeEach, describe, expect, it, vi } from "vitest";
import { core } from "#scripts/client_core/modules/core_module";
import type { AndSDK } from "#scripts/client_core/phone/and_sdk";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ErrorModules } from "#scripts/client_core/reports/error_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { HallBgControl } from "#scripts/fight/hall_bg_control";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/definitions/global_functions";
import { VipData } from "#scripts/offers/vip/vip_data";
import { type GameWithSettings, openGameWithSettings } from "./game_with_settings";

let game: GameWithSettings;
beforeEach(async () => {
  game = await openGameWithSettings();
});

async function open() {
  const screen = await game.open("set_up_window");
  game.takeOpenedWindows();
  return {
    ...screen,
    isOn: (name: string) => screen.find(`windowNode.btn_content.${name}.on`).active,
    /** Presses the visible half of a switch. */
    turn: (name: string) => {
      const half = screen.find(`windowNode.btn_content.${name}.on`).active ? "on" : "off";
      return screen.press(`windowNode.btn_content.${name}.${half}`);
    },
    isShown: (path: string) => screen.find(`windowNode.${path}`).active,
  };
}

/** Records all message boxes. Returns functions that return the last one and press one of its buttons. */
function watchBoxes() {
  const box = vi.spyOn(GF, "msgBox").mockReturnValue();
  return {
    getLast: () => box.mock.lastCall?.[0],
    answer: (button: number) => box.mock.lastCall?.[0].btns?.[button].callback?.(),
  };
}

it("stores switches per player, and applies them immediately", async () => {
  const shake = vi.spyOn(HallBgControl, "updateShake").mockReturnValue();
  core.Storage.setItem("localFrameRate", 33);
  const { isOn, turn } = await open();
  expect(["sound", "effect", "rate", "shake", "power_saving", "individuation"].map(isOn)).toEqual([
    true,
    true,
    // The stored frame rate is neither of the two choices.
    false,
    true,
    false,
    true,
  ]);
  for (const name of ["rate", "shake", "power_saving", "individuation"]) await turn(name);
  const stored = ["localFrameRate", "shake_7", "power_saving_7", "indivKey7"].map(game.getStoredValue);
  expect(stored).toEqual(["60", "0", "1", "0"]);
  expect(shake.mock.lastCall).toEqual([0]);
  expect(isOn("rate")).toBe(true);
  await turn("rate");
  expect(game.getStoredValue("localFrameRate")).toBe("40");
  expect(isOn("rate")).toBe(false);
  await turn("effect");
  expect(game.getStoredValue("effect")).toBe("0");
  expect(isOn("effect")).toBe(false);
});

it("shows the switch for the VIP level as the server has it", async () => {
  let hidden = 0;
  const setVipShow = vi.fn((value: number) => {
    hidden = value;
  });
  vi.spyOn(VipData, "getShowVip").mockImplementation(() => !hidden);
  vi.spyOn(VipData, "setVipShow").mockImplementation(setVipShow);
  const { isOn, turn } = await open();
  await turn("vip");
  expect(setVipShow.mock.calls).toEqual([[1]]);
  expect(isOn("vip")).toBe(false);
  await turn("vip");
  expect(setVipShow.mock.lastCall).toEqual([0]);
  expect(isOn("vip")).toBe(true);
});

it("shows the player's data, with the ID that the support team uses", async () => {
  game.player.StringPropMgr.nick = "Pudding";
  core.SDK.ipLocInfo = { city: "Washington, D.C." };
  const { getText } = await open();
  const getTopText = (name: string) => getText(`windowNode.top_content.${name}:lab`);
  expect(getTopText("name")).toBe("Pudding");
  expect(getTopText("id")).toEqual(String(UserInfo.OxPlayerUid));
  expect(getTopText("place.server")).toBe("Server 3");
  expect(getTopText("place.region")).toBe("Region:Washington, D.C.");
});

it("shows the entries that the operators have enabled, even while it is open", async () => {
  vi.spyOn(SystemLock, "isUnlock").mockReturnValue(true);
  const { isShown, find } = await open();
  const names = [
    "menu.community",
    "menu.service",
    "menu.cdkey",
    "menu.logout",
    "menu.bind",
    "privacy.children",
  ];
  expect(names.map(isShown)).toEqual([false, false, true, false, true, false]);
  const { height } = find("windowNode");
  UserInfo.snsId = "google1";
  Object.assign(SystemInfo, { iosCompliance: 1, cdKey: 0, logoutSwitch: 1, policy_18: 1 });
  expect(names.map(isShown)).toEqual([true, true, false, true, false, true]);
  // The menu has three lines now.
  expect(find("windowNode").height).toBeGreaterThan(height);
});

it("opens the decorations only if they are enabled", async () => {
  const { find, press } = await open();
  const head = "windowNode.top_content.head.common_head.click";
  await game.waitUntil(() => find(head));
  await press(head);
  expect(game.takeOpenedWindows()).toEqual([]);
  SystemInfo.decorateOpen = 1;
  await press(head);
  expect(game.takeOpenedWindows().map(([name]) => name)).toEqual(["decorate_window"]);
});

describe("a document", () => {
  const url = "https://documents.example/terms";
  const privacyUrl = { terms: url, privacy: "", yy_18_policy: "" };

  it.each([
    ["is copied", "terms", {}, [["copyText", url]], ["msg_box_window"]],
    ["opens in the browser", "terms", { copyPrivacy: false }, [url], []],
    ["opens in the game if it has no address", "privacy", {}, [], ["privacy_window"]],
  ])("%s", async (_way, name, settings, calls, windows) => {
    Object.assign(SystemInfo, { privacyUrl, ...settings });
    const openUrl = vi.spyOn(core.Device, "openUrl").mockReturnValue();
    const { press } = await open();
    game.hostCalls.length = 0;
    await press(`windowNode.privacy.${name}`);
    const addresses = openUrl.mock.calls.map(([options]) => options.url);
    expect([...game.hostCalls, ...addresses]).toEqual(calls);
    expect(game.takeOpenedWindows().map(([window]) => window)).toEqual(windows);
  });
});

describe("a player who changes the account", () => {
  const FLAG = "changeAccount_hwGoogle_flag";

  it("is warned as a guest, but can continue", async () => {
    const box = watchBoxes();
    const logout = vi.spyOn(core.SDK, "logoutAccount").mockReturnValue();
    const { press } = await open();
    await press("windowNode.menu.change");
    expect(box.getLast()).toMatchObject({ title: "i18n_9801", content: "i18n_13972" });
    box.answer(0);
    expect(box.getLast()).toMatchObject({ title: "i18n_12184", content: "i18n_12190" });
    box.answer(0);
    expect(logout).not.toHaveBeenCalled();
    box.answer(1);
    expect(logout).toHaveBeenCalledOnce();
    // The token for returning to the old account must not be readable on the device.
    expect(JSON.parse(core.Storage.getSecret(FLAG))).toMatchObject({ channel: "hwGoogle", token: "token" });
    expect(game.getStoredValue(FLAG) ?? "").not.toContain("token");
  });

  it("can link the guest account first", async () => {
    const box = watchBoxes();
    const tip = vi.spyOn(GF, "showTip").mockReturnValue();
    const { press } = await open();
    await press("windowNode.menu.change");
    box.answer(1);
    const [[name, param]] = game.takeOpenedWindows();
    expect([name, param]).toMatchObject([
      "account_channel_select_window",
      { channels: ["google", "facebook"] },
    ]);
    (param as { callback(channel: string): void }).callback("google");
    expect(game.hostCalls).toContainEqual(["bindAccount", "google"]);
    (core.SDK as AndSDK).onBindResult({ code: 0 });
    expect(tip).toHaveBeenCalledWith("i18n_12192");
  });
});

it("opens the list of errors after 21 taps", async () => {
  vi.spyOn(ErrorModules, "getErrorCount").mockReturnValue(2);
  const { getText, window } = await open();
  expect(getText("windowNode.error.count:lab")).toBe("error:2");
  const tap = (times: number) => {
    for (let turn = 0; turn < times; turn++) (window as unknown as { onClickErrors(): void }).onClickErrors();
    return game.takeOpenedWindows().map(([name]) => name);
  };
  expect(tap(20)).toEqual([]);
  expect(tap(1)).toEqual(["debug_error_window"]);
  expect(tap(20)).toEqual([]);
  expect(tap(1)).toEqual(["debug_error_window"]);
});
