import { beforeEach, describe, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { Prefab } from "#engine/prefab";
import { featureButton } from "#kit/feature_buttons";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataServer } from "#scripts/game_data/gamedata_server";
import { GF } from "#scripts/global/definitions/global_functions";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import { JapanPrivacy } from "#scripts/shop/japan_privacy";
import type { JapanPrivacyEntrance } from "#scripts/shop/japan_privacy_entrance";
import type { JapanPrivacyWindow } from "#scripts/shop/japan_privacy_window";
import "#scripts/hall/main";
import "#scripts/settings/main";
import "#scripts/shop/main";
import type { NewVersionEntrance } from "#scripts/hall/new_version_entrance";
import type { NewVersionRewardWIndow } from "#scripts/hall/new_version_reward_window";
import type { ServerConfirmWindow } from "#scripts/launch/server_confirm_window";
import type { NativeMarkWindow } from "#scripts/settings/native_mark_window";
import type { NativeMarkWindow2 } from "#scripts/settings/native_mark_window2";
import type { ServerMainWindow } from "#scripts/settings/server_main_window";
import type { NativeSelectPay } from "#scripts/shop/native_select_pay";
import type { SelectPay } from "#scripts/shop/select_pay";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;
let loggedStages: object[];
beforeEach(async () => {
  vi.restoreAllMocks();
  game = await openGame();
  loggedStages = [];
  vi.spyOn(GALog, "ga").mockImplementation((event, details) => {
    if (event === "c_mark_app") loggedStages.push(details as object);
  });
});

describe("a rating", () => {
  const open = () => game.openWindow<NativeMarkWindow>("native_mark_window");
  const rate = (window: NativeMarkWindow, star: number) => {
    game.tap(window.stars[star - 1].node);
    window.onClickPost();
  };

  it("opens the store, but does nothing without a star", async () => {
    const markApp = vi.spyOn(core.SDK, "markApp").mockReturnValue();
    const window = await open();
    window.onClickPost();
    expect(window.isShow).toBe(true);
    expect(window.postLabel.color).toBe("#000000");
    expect(window.closeButton.active).toBe(false);
    rate(window, 1);
    expect(window.isShow).toBe(false);
    expect(markApp).toHaveBeenCalledTimes(1);
    expect(loggedStages).toEqual([{ stage: "start" }, { stage: "success", star: 1 }]);
  });

  it("with few stars asks for feedback instead, if the operators configure that", async () => {
    SystemInfo.markStarNoJump = 3;
    const window = await open();
    rate(window, 3);
    expect(window.rating.active).toBe(false);
    expect(window.closeButton.active).toBe(true);
    window.onClickSend();
    expect(window.isShow).toBe(true);
    window.textBox.text = "More hats";
    window.onClickSend();
    expect(window.isShow).toBe(false);
    expect(loggedStages.at(-1)).toEqual({ stage: "req", msg: "More hats" });
    const next = await open();
    rate(next, 4);
    expect(loggedStages.at(-1)).toEqual({ stage: "success", star: 4 });
  });

  it("in the other prompt leads to the store or the support team, and five stars stay selected", async () => {
    const window = await game.openWindow<NativeMarkWindow2>("native_mark_window2");
    const findShownPart = () =>
      [window.prompt, window.store, window.service].findIndex(({ active }) => active);
    const parts = [findShownPart()];
    for (const star of [3, 4, 5, 1]) {
      game.tap(window.stars[star - 1].node);
      parts.push(findShownPart());
    }
    expect(parts).toEqual([0, 2, 1, 1, 1]);
    window.onClickStore();
    expect(loggedStages.at(-1)).toEqual({ stage: "success", star: 5 });
  });
});

it("the chosen payment method is returned under the app's name for it", async () => {
  const window = await game.openWindow<NativeSelectPay>("native_select_pay", { 1: "wx", 2: "ali" });
  game.tap(window.windowNode?.getChildByName("alipay:but") as Node);
  expect(game.hostCalls).toEqual([["setPayType", "ali"]]);
});

it("a friend can pay for a purchase", async () => {
  const callback = vi.fn();
  const window = await game.openWindow<SelectPay>("select_pay", { data: { prodPrice: 6 }, callback });
  expect(window.price.text).toBe("¥6.00");
  game.tap(window.windowNode?.getChildByName("friend:but") as Node);
  expect(callback.mock.calls).toEqual([[1]]);
});

it("the legal notice is only available if the tables enable it, and shows one page at a time", async () => {
  const banner = game.roots.view;
  const entrance = GF.addScriptComponent<JapanPrivacyEntrance>(banner, "japan_privacy_entrance");
  entrance.init();
  JapanPrivacy.showWindow();
  expect(banner.active).toBe(false);
  expect(ViewFactory.getAllViews()).toEqual([]);
  vi.spyOn(ConfigLoad.GlobalConfigData as object as { getField(): string }, "getField").mockReturnValue("1");
  entrance.init();
  expect(banner.active).toBe(true);
  entrance.onClick();
  const window = await game.findWindow<JapanPrivacyWindow>("japan_privacy_window");
  const getPageStates = () => window.pages.map(({ active }) => active);
  expect(getPageStates()).toEqual([true, false]);
  window.tabs.index = 1;
  expect(getPageStates()).toEqual([false, true]);
});

describe("another server", () => {
  const createServerEntry = (ServerId: number, PlayerLastLoginTime: number) => {
    const server = Object.assign(new GameEntity.RegServerUint(), {
      ServerId,
      PlayerLastLoginTime,
      PlayerFp: 900,
    });
    return [ServerId, server] as const;
  };
  const getVisibleCells = (list: ServerMainWindow["servers"]) =>
    list.cellItemList.filter(({ active }) => active);

  it("is listed by region, and requested after a confirmation", async () => {
    await game.logIn();
    Object.assign(core.UserInfo, { userId: 7, serverId: 45 });
    const window = await game.openWindow<ServerMainWindow>("server_main_window");
    await game.play(0.1);
    expect(game.server.takeRequests()).toEqual([{ name: "MultiServerList", UserId: 7 }]);
    vi.spyOn(GameDataServer, "getServer").mockImplementation((id) =>
      new Map([createServerEntry(45, 9), createServerEntry(12, 3)]).get(id),
    );
    GameDataServer.serverList = [createServerEntry(45, 9)[1], createServerEntry(12, 3)[1]];
    await game.server.respond("MultiServerList", { Code: 0, CurOpenServerId: 47 });
    await game.waitUntil(() => window.servers.isItemInitCompleted() && window.regions.isItemInitCompleted());
    expect(getVisibleCells(window.regions).length).toBe(4);
    expect(getVisibleCells(window.servers).length).toBe(2);

    game.tap(getVisibleCells(window.regions)[1].getChildByName("normal") as Node);
    await game.waitUntil(
      () => getVisibleCells(window.servers).length > 2 && window.servers.isItemInitCompleted(),
    );
    const [newest, , currentServer] = getVisibleCells(window.servers);
    const getShownMarks = (cell: Node) =>
      ["current", "new", "full", "nobody"].filter((name) => cell.getChildByName(name)?.active);
    expect(getShownMarks(newest)).toEqual(["new", "nobody"]);
    expect(getShownMarks(currentServer)).toEqual(["current"]);

    game.tap(currentServer);
    await game.play(0.5);
    expect(ViewFactory.findWindow("server_confirm_window")).toEqual([]);
    game.tap(newest);
    const question = await game.findWindow<ServerConfirmWindow>("server_confirm_window");
    expect(question.cancel.active).toBe(true);
    question.onClickConfirm();
    await game.play(0.1);
    expect(game.server.takeRequests()).toEqual([{ name: "MultiServerSwitch", UserId: 7, ServerId: 47 }]);
  });

  it("is available after a restart, which the player can't decline", async () => {
    const restart = vi.spyOn(core.Device, "restartMiniProgram").mockReturnValue();
    await game.logIn();
    await game.server.respond("MultiServerSwitch", { Code: 0 });
    const notice = await game.findWindow<ServerConfirmWindow>("server_confirm_window");
    expect(notice.cancel.active).toBe(false);
    expect(notice.block.active).toBe(true);
    expect(notice.confirm.x).toBe(0);
    notice.onClickConfirm();
    expect(restart).toHaveBeenCalledOnce();
  });
});

describe("a newer app", () => {
  const logInWithVersion = async (appVersion: string, claimed = 0) => {
    Object.assign(SystemInfo, { unLockAll: true, appVersion });
    await game.logIn();
    const item = Object.assign(new GameEntity.PersistItem(), { CurrValue: claimed });
    GameDataPlayer.getGamePlayer().PersistDataManager.add(3, item);
  };

  it.each([
    ["is available", "21", 0, true, false],
    ["is installed, and so is due for its reward", "22", 0, true, true],
    ["is installed, with its reward claimed", "22", 22, false, false],
    ["isn't newer than the installed one", "23", 0, false, false],
  ])("%s", async (_case, appVersion, claimed, isShown, hasBadge) => {
    await logInWithVersion(appVersion, claimed);
    const node = GF.instantiate(new Prefab(featureButton("newVerEntrance", "", "")));
    const versionEntrance = GF.addScriptComponent<NewVersionEntrance>(node, "NewVersionEntrance");
    versionEntrance.init();
    expect(node.active).toEqual(isShown);
    expect(versionEntrance.red.active).toEqual(hasBadge);
  });

  it("marks its reward as received only after a successful response", async () => {
    await logInWithVersion("22");
    const window = await game.openWindow<NewVersionRewardWIndow>("new_version_reward_window");
    const getButtonStates = () => [window.goButton.active, window.claimButton.active];
    const getReceivedStates = () =>
      window.rewards.children.map((cell) => cell.getChildByName("received")?.active);
    await game.waitUntil(() => window.rewards.children.length === 3 && getReceivedStates()[2] !== undefined);
    expect(getButtonStates()).toEqual([false, true]);
    expect(getReceivedStates()).toEqual([false, false, false]);
    for (const Code of [5, 0]) {
      const claim = Promise.all([window.onClickClaim(), window.onClickClaim()]);
      await game.play(0.1);
      expect(game.server.takeRequests()).toEqual([{ name: "GetVersionRewards", version: 22 }]);
      await game.server.respond("GetVersionRewards", { Code });
      await claim;
      expect(getReceivedStates()).toEqual([!Code, !Code, !Code]);
    }
    const { showParam } = await game.findWindow<RewardShowWindow>("reward_show_window");
    expect(showParam).toMatchObject({
      rewards: [{ item: 11011001, count: 1000 }, {}, { item: 12000109, count: 2 }],
    });
  });

  it.each([
    [1, 100, 700],
    [40, 400, 1000],
  ])("with a text of %d lines gets a window that fits", async (lines, scrollHeight, height) => {
    await logInWithVersion("22");
    vi.spyOn(ConfigLoad.VersionUpdateConfigData as object as { getOne(): object }, "getOne").mockReturnValue({
      ID: 22,
      text: "news\n".repeat(lines).trim(),
      reward: "11011001,1",
    });
    const window = await game.openWindow<NewVersionRewardWIndow>("new_version_reward_window");
    expect(window.scroll.node.height).toEqual(scrollHeight);
    expect(window.windowNode?.height).toEqual(height);
  });
});
