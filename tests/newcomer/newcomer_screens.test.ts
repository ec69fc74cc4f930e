import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { BannerListData } from "#scripts/events/banner_list_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { SevenWelfareTips } from "#scripts/global/items/seven_welfare_tips";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import type { SevenSignInView } from "#scripts/newcomer/seven_days_login_window";
import { SevenSignOnEntrance } from "#scripts/newcomer/seven_sign_in_entrance";
import { SevenSignInItem } from "#scripts/newcomer/seven_sign_in_item";
import type { SevenSignInWindow } from "#scripts/newcomer/seven_sign_in_window";
import { SevenWelfarePro } from "#scripts/newcomer/seven_welfare_pro";
import type { SevenWelfareWindow } from "#scripts/newcomer/seven_welfare_window";
import { BattlePassData } from "#scripts/offers/battle_pass/battlepass_data";
import { sendRequest } from "#scripts/protocol/send_request";
import { GEM_ID } from "#server/game/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";

const CALENDAR_STAGE_ID = 220101061;
const ALWAYS_BLESSED_ID = 11090002;

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  play.player.record.MaxProgress = CALENDAR_STAGE_ID;
  await updateServer();
}, 60_000);

beforeEach(() => resetGame(game));

/** Makes the server notice the current time and all changes. */
async function updateServer() {
  play.services.service.settleOnlinePlayers();
  await game.play(0.5);
}

async function startNextDay() {
  game.clock.advance(TIME_ONE_DAY_MSEC);
  await updateServer();
}

/** Closes the reward window, and returns the rewards that it has shown. */
async function closeRewardWindow() {
  const window = await game.findWindow<RewardShowWindow>("reward_show_window");
  const { rewards } = window.showParam as { rewards: object };
  window.close();
  await game.play(0.5);
  return rewards;
}

const open = <Window extends BaseWindow>(name: string, param: object = {}) =>
  game.openWindow<Window>(name as never, param);

async function waitForNextWindow() {
  await game.play(3);
  return ViewManager.windows.at(-1) as BaseWindow | undefined;
}

/** Returns the numbers of the days with a stamp. */
const getClaimedDays = ({ days }: SevenSignInWindow | SevenSignInView) =>
  days.children.flatMap((day, index) => (day.find("act")?.active ? [index + 1] : []));

const getCloseButton = (window: BaseWindow) => window.node.find("btn_close") as Node;

describe("the first two weeks of a new player", { shuffle: false }, () => {
  it("gives a new player the first present as soon as the window opens", async () => {
    const entrance = play.hall.node.getComponentInChildren(SevenSignOnEntrance);
    const isLit = () => entrance?.redpoint.activeInHierarchy;
    expect(isLit()).toBe(true);
    expect(RedDotSystem.getInstance().getRedDot(`${RedDotKey.SevenWelfare}_1`)).toBe(RedDotState.Red);
    const window = await open<SevenSignInWindow>("seven_sign_in_window");
    expect(getClaimedDays(window)).toEqual([]);
    expect(window.nextRewardText.text).toBe("Log in on Day 2 to get a new hero!");
    game.tap(getCloseButton(window));
    expect(window.isShow).toBe(true);
    expect(await closeRewardWindow()).toEqual({ 0: { 0: 11031015, 1: 1, 2: 0 } });
    expect(getClaimedDays(window)).toEqual([1]);
    expect(isLit()).toBe(false);
    game.tap(getCloseButton(window));
    expect(window.isShow).toBe(false);
  });

  it("names the heroes among the presents, and gives all presents that are due", async () => {
    await startNextDay();
    await startNextDay();
    const window = await open<SevenSignInWindow>("seven_sign_in_window");
    const getTexts = (day: Node) =>
      ["title:lab", "layout.iname:lab", "layout.num:lab"].flatMap((path) => {
        const node = day.find(path);
        return node?.active ? node.getComponent<Label>("Label")?.text : [];
      });
    expect(window.days.children.slice(1, 3).map(getTexts)).toEqual([
      ["Day 2", "Clink"],
      ["Day 3", "Gems", "2000"],
    ]);
    expect(await closeRewardWindow(), "both days' rewards in one window").toEqual({
      0: { 0: 11061004, 1: 1, 2: 1 },
      1: { 0: GEM_ID, 1: 2000, 2: 0 },
    });
    expect(getClaimedDays(window)).toEqual([1, 2, 3]);
    expect(ViewManager.windows).toEqual([window]);

    // The window is closed before the stamp's animation has ended.
    const [, , , fourth] = window.days.getComponentsInChildren(SevenSignInItem);
    fourth.init(3, RewardStatus.CanRecevie);
    Notifier.trigger("LoginRewardGet", { Code: 0 });
    await game.play(0.3);
    window.close();
    expect(Object.keys(await closeRewardWindow())).toHaveLength(1);
  });

  /** Completes this many of the open quests. */
  async function completeQuests(count: number) {
    const tasks = play.player.record.GameSimpleTaskManager;
    const quests = tasks.values().filter(({ ID }) => ConfigLoad.TaskConfigData.isSevenWelfareTask(ID));
    for (const quest of quests.slice(0, count)) quest.count = 1000;
    await updateServer();
  }

  it("counts the week's completed quests, and has a box for every ten", async () => {
    await completeQuests(25);
    const { Count: points } = play.player.record.SevenTaskMgr;
    const banner = BannerListData.getValidActivitys().find(({ Jump }) => Jump === "seven_welfare_window");
    const window = await open<SevenWelfareWindow>("seven_welfare_window", banner);
    const tip = await game.findWindow<SevenWelfareTips>("seven_welfare_tips");
    expect(tip.nameLabel.text).toBe("Launch Party Trove");
    game.tap(tip.tipBg);
    await game.play(0.5);
    expect(tip.isShow).toBe(false);

    expect(window.days.selectedDay).toBe(3);
    expect(window.days.tabs.map(({ interactable }) => interactable)).toEqual([
      true,
      true,
      true,
      false,
      false,
      false,
      false,
    ]);
    const boxes = window.boxes.children.map((node) => node.getComponent(SevenWelfarePro) as SevenWelfarePro);
    const getBoxState = ({ effect, lock, mask }: SevenWelfarePro) =>
      [effect, lock, mask.node].map(({ active }) => Number(active)).join("");
    const ready = "100";
    const locked = "010";
    const opened = "001";
    expect(points).toBe(25);
    expect(window.points.text).toBe("25");
    expect(boxes.map(getBoxState)).toEqual([ready, ready, locked, locked, locked, locked, locked]);
    const { x = 0, width = 0 } = window.bar.node.find("filling")?.worldBox ?? {};
    const [second, third] = boxes.slice(1).map(({ node }) => node.worldPosition.x);
    expect(Math.abs(x + width - (second + third) / 2)).toBeLessThan(10);

    game.tap(boxes[0].node);
    expect(await closeRewardWindow()).toEqual([{ item: GEM_ID, count: 2000 }]);
    expect(getBoxState(boxes[0])).toBe(opened);

    const getDaysWithBadge = () =>
      window.days.badges.flatMap(({ node }, index) => (node.active ? [index + 1] : []));
    expect(getDaysWithBadge()).toEqual([1, 2, 3]);
    game.tap(window.days.tabs[0].node);
    await game.waitUntil(() => window.list.itemInitCompleted);
    expect(window.claimButton.interactable).toBe(true);
    game.tap(window.node.find("bottom.btn_receive") as Node);
    expect(Object.keys(await closeRewardWindow()).length).toBeGreaterThan(3);
    expect(window.days.selectedDay).toBe(1);
    expect(getDaysWithBadge()).toEqual([2, 3]);
    expect(window.claimButton.interactable).toBe(false);

    await startNextDay();
    await game.play(1);
    expect(window.days.tabs[3].interactable).toBe(true);
    for (let day = 5; day <= 8; day++) await startNextDay();
    await game.play(1);
    expect(window.isShow).toBe(false);
  });

  it("continues with the seven-day login in the second week", async () => {
    await startNextDay();
    const window = await open<SevenSignInView>("seven_days_login_window");
    expect(Object.values(await closeRewardWindow())).toEqual([
      { item: GEM_ID, count: 2000 },
      { item: 11022009, count: 15 },
    ]);
    expect(getClaimedDays(window)).toEqual([1, 2]);
    expect(RedDotSystem.getInstance().getRedDot(RedDotKey.SevenDaysLogin)).toBe(RedDotState.None);
  });

  it("shows the presents of both calendars at the next login, and collects each feature's window once", async () => {
    await startNextDay();
    const requests: string[] = [];
    Notifier.listen(GameEventType.POP_WINDOW_COLLECT, ({ type }) => void requests.push(type), requests);
    SystemInfo.popWnds = 1;
    GameDataPopWinds.startCollectWindow();
    Notifier.ignoreScope(requests);
    expect(requests.filter((type) => /7days|Seven/.test(type)).sort()).toEqual([
      "7days_login",
      "SevenDaysLogin",
    ]);
    const greetings: string[] = [];
    for (
      let window = await waitForNextWindow();
      window && greetings.length < 12;
      window = await waitForNextWindow()
    ) {
      greetings.push(window.className);
      // Some windows give more if they are closed with their own button.
      const closeNode = window.node.find("window.btn_close");
      if (closeNode) game.tap(closeNode);
      else window.close();
    }
    const welfareWindows = greetings.filter((name) => name.startsWith("seven_"));
    expect(welfareWindows).toEqual(["seven_sign_in_window", "seven_days_login_window"]);
  });

  it("doesn't open windows whose rewards were claimed before their turn", async () => {
    SystemInfo.popWnds = 0;
    await startNextDay();
    SystemInfo.popWnds = 1;
    // The player is still looking at earlier rewards.
    holdPopups("result", Number.POSITIVE_INFINITY);
    const expectedWindows: string[] = [];
    Notifier.listen(
      GameEventType.POP_WINDOW_COLLECT,
      ({ type, show }) => void (show && expectedWindows.push(type)),
      expectedWindows,
    );
    GameDataPopWinds.startCollectWindow();
    Notifier.ignoreScope(expectedWindows);
    expect(expectedWindows.sort()).toEqual(["SevenDaysLogin", "battlepass", "blessing", "idle_reward"]);

    const { advanceItem, SeniorItem } = BattlePassData.getBpCurCfg() ?? {};
    for (const name of ["LoginRewardGet", "LoginSignRewardGet", "Get_Hook_Reward"] as const)
      void sendRequest(name);
    for (const item of [advanceItem, SeniorItem, ALWAYS_BLESSED_ID])
      if (item) await play.setItemCount(item, 1);
    holdPopups("result", 0);
    expect((await waitForNextWindow())?.className).toBeUndefined();
  });
});
