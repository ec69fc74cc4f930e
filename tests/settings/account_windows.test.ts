import { beforeEach, describe, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import type { LoginAccountWindow } from "#scripts/launch/login_account_window";
import type { AccountChannelSelectWindow } from "#scripts/settings/account_channel_select_window";
import type { ChangeNameWindow } from "#scripts/settings/change_name_window";
import type { ChooseLanguageWindow } from "#scripts/settings/choose_language_window";
import "#scripts/settings/main";
import type { NativeAuthenticateWindow } from "#scripts/launch/native_authenticate_window";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;
beforeEach(async () => {
  vi.restoreAllMocks();
  game = await openGame();
});

const getActiveNames = (nodes: readonly Node[]) =>
  nodes.filter(({ active }) => active).map(({ name }) => name);
const findMessageBox = () => game.findWindow<MsgBoxWindow>("msg_box_window");

describe("the choice of a login", () => {
  const account = JSON.stringify({ channel: "hwGoogle", time: 1, token: "old" });

  it.each([
    ["without another account", undefined, "hwGoogle", false],
    ["with one", account, "hwGoogle", true],
    ["with one that has no token", "{}", "hwGoogle", false],
    ["with one that can't be read", "{", "hwGoogle", false],
    ["with one, in the other store", account, "apple", false],
  ])(
    "can only be closed if there is a stored account of the same store: %s",
    async (_case, changeAccount, channel, canClose) => {
      SystemInfo.channel = channel;
      const window = await game.openWindow<LoginAccountWindow>("login_account_window", { changeAccount });
      expect(getActiveNames(window.channels.children)).toEqual(["google:but", "facebook:but", "guest:but"]);
      expect(window.closeButton.active).toBe(canClose);
    },
  );

  it("returns the chosen channel to the caller, and can go back to the old account", async () => {
    const callback = vi.fn();
    const first = await game.openWindow<LoginAccountWindow>("login_account_window", { callback });
    game.tap(first.channels.getChildByName("guest:but") as Node);
    expect(callback.mock.calls).toEqual([["guest"]]);
    await game.play(0.5);
    const second = await game.openWindow<LoginAccountWindow>("login_account_window", {
      changeAccount: account,
    });
    second.onClickClose();
    expect(game.hostCalls).toContainEqual(["loginByToken", "old"]);
    // Windows log their parameters, so these must not contain the token.
    expect(Log.dump(second.showParam)).not.toContain("old");
  });
});

it("another login channel can be chosen from the given ones", async () => {
  const callback = vi.fn();
  const channels = SystemInfo.bindChannels;
  const window = await game.openWindow<AccountChannelSelectWindow>("account_channel_select_window", {
    channels,
    callback,
  });
  expect(getActiveNames(window.channels.children)).toEqual(["facebook:but", "google:but"]);
  game.tap(window.channels.getChildByName("google:but") as Node);
  expect(callback.mock.calls).toEqual([["google"]]);
});

it("a new language is confirmed and stored, and restarts the game with the same account", async () => {
  const setLang = vi.spyOn(I18N, "setLang").mockReturnValue();
  const logout = vi.spyOn(core.SDK, "logoutAccount").mockReturnValue();
  Object.assign(I18N, { lang: "en", subLang: "en" });
  const window = await game.openWindow<ChooseLanguageWindow>("choose_language_window");
  const [english, chinese, portuguese] = window.list.children;
  expect(window.list.children.map((node) => node.find("des")?.getComponent<Label>("Label")?.text)).toEqual([
    "English",
    "中文",
    "Português",
  ]);
  game.tap(english);
  await game.play(0.5);
  expect(ViewFactory.findWindow("msg_box_window")).toEqual([]);
  for (const other of [chinese, portuguese]) {
    game.tap(other);
    (await findMessageBox()).onClickRight();
    await game.play(0.5);
  }
  expect(setLang.mock.calls.map(([, sub]) => sub)).toEqual(["zh", "pt"]);
  expect(setLang.mock.lastCall).toEqual(["en", "pt", true]);
  expect(logout.mock.calls).toEqual([[false], [false]]);
});

describe("a new name", () => {
  const tip = vi.fn();
  const open = async (changes: number) => {
    vi.spyOn(GF, "showTip").mockImplementation(tip.mockClear());
    await game.logIn();
    GameDataPlayer.getGamePlayer().UgcManager.editNickCnt = changes;
    return game.openWindow<ChangeNameWindow>("change_name_window");
  };

  it.each([
    [0, "Free for the first time", 0, "Confirm to modify personal information?"],
    [1, "5000", 10, "Confirm spending 5000 gems to modify personal information?"],
  ])("after %d changes costs %s", async (changes, cost, x, question) => {
    const window = await open(changes);
    expect(window.cost.text).toEqual(cost);
    expect(window.cost.node.x).toEqual(x);
    expect(window.gem.active).toEqual(changes > 0);
    expect(window.editBox.maxLength).toBe(12);
    expect(window.editBox.hintLabel?.text).toBe("Please enter 1-12 characters.");
    window.editBox.text = " \u3164 ";
    window.onClickChange();
    expect(tip.mock.calls).toEqual([["i18n_958"]]);
    window.editBox.text = "Pudding";
    window.onClickChange();
    expect((await findMessageBox()).content.text).toBe(question);
  });

  it.each([
    [0, true],
    [12, false],
  ])("closes the window if the response has code %d: %s", async (Code, closes) => {
    const back = vi.fn();
    Notifier.listen(GameEventType.SETUP_SHOW_GAMECLUB, back, back, true);
    const window = await open(0);
    window.editBox.text = "i18n_3";
    // On a slow connection, the player may request the new name twice, and the second change would cost gems.
    for (let taps = 0; taps < 2; taps++) {
      window.onClickChange();
      (await findMessageBox()).onClickRight();
      await game.play(0.5);
    }
    expect(game.server.takeRequests()).toEqual([{ name: "SetStringProp", PropList: { nick: "i18n_3" } }]);
    await game.server.respond("SetStringProp", { Code });
    expect(game.server.takeRequests("SetStringProp")).toEqual([]);
    expect(window.isShow).toEqual(!closes);
    expect(back).toHaveBeenCalledTimes(Number(closes));
    Notifier.ignoreScope(back);
  });

  it("costs gems if the free change was made but its response was lost", async () => {
    const window = await open(0);
    GameDataPlayer.getGamePlayer().UgcManager.editNickCnt = 1;
    window.editBox.text = "Pudding";
    window.onClickChange();
    expect((await findMessageBox()).content.text).toContain("spending 5000 gems");
    expect(window.gem.active).toBe(true);
    // Another change may be completed while the game still asks for confirmation.
    GameDataPlayer.getGamePlayer().UgcManager.editNickCnt = 2;
    (await findMessageBox()).onClickRight();
    expect(game.server.takeRequests()).toEqual([]);
  });
});

it("a real name is only sent to the app with a valid identity number", async () => {
  const SDK = core.SDK as unknown as { _showAuthenticate: boolean };
  const window = await game.openWindow<NativeAuthenticateWindow>("native_authenticate_window", {
    content: "Why",
  });
  expect(window.explanationLabel.text).toBe("Why");
  expect(window.closeButton.active).toBe(false);
  expect(SDK._showAuthenticate).toBe(true);
  window.nameBox.text = "Ann";
  window.numberBox.text = "110101199003070000";
  window.onClickVerify();
  const { content, onClickRight } = await findMessageBox();
  expect(content.text).toEqual(expect.stringContaining("not valid"));
  expect(game.hostCalls).toEqual([]);
  onClickRight.call(await findMessageBox());
  window.numberBox.text = "11010519491231002X";
  window.onClickVerify();
  expect(game.hostCalls).toEqual([["setRealNameAuthentication", "11010519491231002X", "Ann"]]);
  Notifier.trigger(FrameEvent.NATIVE_AUTHENTICATE_FAIL, { code: 1 });
  expect(window.isShow).toBe(true);
  Notifier.trigger(FrameEvent.NATIVE_AUTHENTICATE_SUCCESS, { code: 0 });
  expect(window.isShow).toBe(false);
  expect(SDK._showAuthenticate).toBe(false);
});
