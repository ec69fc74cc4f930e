import { beforeAll, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import type { Node } from "#engine/node";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import CujuData, { ItemState, LevelState } from "#scripts/cuju/cuju_data";
import type { CuJuMainWindow } from "#scripts/cuju/cuju_main_window";
import type { CuJuRewardSelectWindow } from "#scripts/cuju/cuju_reward_select_window";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { LoginManager } from "#scripts/launch/login_manager";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { unopenedBoxes } from "#scripts/rewards/unopened_boxes";
import { countItem } from "#server/game/bag";
import { getNowInSeconds } from "#server/game/days";
import { handlers } from "#server/game/events/cuju";
import { GEM_ID } from "#server/game/items";
import { SKY_TICKET_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";
import { getTextAt } from "../support/screen_contents";

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
}, 60_000);

beforeEach(async () => {
  await resetGame(game);
  // Don't ask for the contents of boxes that another test has won.
  vi.spyOn(unopenedBoxes, "offerNextBox").mockReturnValue();
  // Start the event again by removing the player's run of it.
  getProgress().Version = 0;
  play.services.service.bringUpToDate(play.player);
  await play.setItemCount(SKY_TICKET_ID, 500);
});

const getProgress = () => play.player.record.CujuActManager;
const getTier = () => getProgress().EveryLevelData.get(getProgress().Level);

async function openCuju() {
  void CujuData.showWindow();
  return game.findWindow<CuJuMainWindow>("cuju_main_window");
}

async function closeRewards() {
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
}

it("hides the chosen prize behind one of sixteen doors", async () => {
  const window = await openCuju();
  const getDoors = () => window.doors.children;
  expect(getDoors().length).toBe(16);
  expect(window.unselected.active).toBe(true);
  expect(window.claimButton.active).toBe(false);
  expect([getDoors()[0], getDoors()[5]].map(({ x, y }) => [x, y])).toEqual([
    [-212, 208],
    [-72, 68],
  ]);

  game.tap(window.unselected);
  const choice = await game.findWindow<CuJuRewardSelectWindow>("cuju_reward_select_window");
  await game.waitUntil(() => choice.list.itemInitCompleted);
  game.tap(choice.node.find("window.confirm:but") as Node);
  await game.play(0.5);
  expect(choice.isShow).toBe(true);
  expect(getTier()?.SuperRewardIndex).toBe(0);
  const strip = choice.list.getVisibleCellList()[0].node.find("ScrollView.view.grid") as Node;
  game.tap(strip.children[1].find("pick:but") as Node);
  game.tap(choice.node.find("window.confirm:but") as Node);
  await game.play(0.5);
  expect(getTier()?.SuperRewardIndex).toBe(2);
  expect(window.selected.active).toBe(true);
  expect(window.notWonMark.active).toBe(true);
  // A player who opens the choice again can confirm it unchanged.
  game.tap(window.notWonMark);
  const again = await game.findWindow<CuJuRewardSelectWindow>("cuju_reward_select_window");
  game.tap(again.node.find("window.confirm:but") as Node);
  await game.play(0.5);
  expect(again.isShow).toBe(false);
  expect(getTier()?.SuperRewardIndex).toBe(2);

  await play.change(() => Object.assign(getTier() ?? {}, { SuperRewardAppearCnt: 3 }));
  const gems = countItem(play.player.record, GEM_ID);
  const tapDoor = (door: number) => game.tap(getDoors()[door].find("door") as Node);
  for (const door of [4, 4, 9]) {
    tapDoor(door);
    await game.play(1);
  }
  // The grand prize is revealed slowly, unless the player taps again.
  tapDoor(2);
  await game.play(0.5);
  const isPrizeShown = () => getDoors()[2].find("prize")?.active;
  expect(isPrizeShown()).toBe(false);
  expect(window.wonMark.active).toBe(true);
  tapDoor(2);
  expect(isPrizeShown()).toBe(true);
  await game.play(0.5);
  expect([4, 9, 2].map((door) => CujuData.checkItemState(door + 1))).toEqual([
    ItemState.Click,
    ItemState.Click,
    ItemState.BigReward,
  ]);
  expect(countItem(play.player.record, GEM_ID) - gems).toBeGreaterThanOrEqual(1000);
  expect(countItem(play.player.record, SKY_TICKET_ID)).toBe(497);
  expect(CujuData.checkLevelState()).toEqual(LevelState.Got);
  expect(window.wonMark.active).toBe(true);
  expect(getTextAt(getDoors()[2], "prize.count")).toBe("x1A");

  // Three tickets reach two milestones, which are claimed one after the other.
  game.tap(window.claimButton);
  await closeRewards();
  expect(window.barLabel.text).toBe("3/3");
  game.tap(window.claimButton);
  await closeRewards();
  expect(window.barLabel.text).toBe("3/5");
  expect(window.claimButton.active).toBe(false);
  // The grand prize stays won when other doors are opened.
  tapDoor(7);
  await game.play(1);
  expect(window.barLabel.text).toBe("4/5");
  expect(window.wonMark.active).toBe(true);

  const next = getDoors()[2].find("next:but") as Node;
  game.tap(next);
  await game.play(0.3);
  // A second quick tap hits the next tier's door at the same position, and must not open it.
  game.tap(next);
  await game.play(1);
  expect(CujuData.getCurLevel()).toBe(2);
  expect(getDoors().length).toBe(16);
  expect(window.unselected.active).toBe(true);
  expect(getDoors().every((door) => !door.find("prize")?.active && door.scale === 1)).toBe(true);
});

it("shows the prize behind a door even if the player leaves before it is open", async () => {
  for (const [door, moment] of [0, 0.2].entries()) {
    const window = await openCuju();
    await game.play(1);
    game.tap(window.doors.children[door].find("door") as Node);
    await game.play(moment);
    window.close();
    await closeRewards();
  }
});

it("never chooses the grand prize for the player", async () => {
  CujuData.setBigItemIdx(2);
  await play.change(() => Object.assign(getTier() ?? {}, { SuperRewardAppearCnt: 1 }));
  await game.openWindow("cuju_reward_select_window");
  expect(CujuData.selectBigReward()).toBe(false);
  // All doors but one can be opened without a chosen grand prize, and contain small prizes.
  for (let door = 1; door <= 16; door++) {
    void CujuData.itemClick(door);
    await game.waitUntil(() => !CujuData.isSelecting);
  }
  await game.play(0.5);
  expect(CujuData.checkLevelState()).toEqual(LevelState.UnGet);
  expect(CujuData.checkItemState(16)).toEqual(ItemState.UnClick);
  const window = await openCuju();
  game.tap(window.doors.children[15].find("door") as Node);
  await game.findWindow("cuju_reward_select_window");
});

it("opens one door at a time, however long it takes, and the next one after a lost connection", async () => {
  const send = vi.spyOn(ClientMessageHandle, "sendTcp").mockImplementation(() => {});
  const countRequests = () => send.mock.calls.filter(([info]) => info?.className === "CujuOpenGrid").length;
  void CujuData.itemClick(16);
  await game.play(20);
  void CujuData.itemClick(15);
  expect(countRequests()).toBe(1);
  expect(CujuData.isSelecting).toBe(true);
  send.mockRestore();
  play.services.disconnect();
  await game.play(1.5);
  expect(CujuData.isSelecting).toBe(false);
  play.services.reconnect();
  await game.waitUntil(() => LoginManager.completed);
});

it("leads through all tiers, and starts again with the next run of the event", async () => {
  const { player } = play;
  const openDoor = (index: number) => handlers.CujuOpenGrid?.(player, { index }, []);
  const isWon = () => getTier()?.Grids.has(ItemState.BigReward);
  expect(() => handlers.CujuInNextLevel?.(player, {}, []), "requires the grand prize").toThrow();
  while (!isWon()) {
    const { reward } = CujuData.getBigRewardByLevel(getProgress().Level);
    // Some grand prizes are shared by several tiers and run out, so take the first one that is left.
    const isChosen = reward.some((_, index) =>
      succeeds(() => handlers.CujuSecReward?.(player, { index: index + 1 }, [])),
    );
    expect(isChosen).toBe(true);
    const closed =
      getTier()
        ?.Grids.keys()
        .filter((door) => !getTier()?.Grids.get(door)) ?? [];
    for (const door of closed) if (!isWon()) openDoor(Number(door));
    if (getProgress().Level < CujuData.maxLevel) handlers.CujuInNextLevel?.(player, {}, []);
  }
  await play.change(() => {});
  expect(() => handlers.CujuInNextLevel?.(player, {}, [])).toThrow();
  expect(CujuData.getBigRewardLevels()).toEqual([26]);

  const window = await openCuju();
  expect(window.doors.children.some((door) => door.find("next:but")?.active)).toBe(false);
  const row = ConfigLoad.ActivityConfigData.getOne(CujuData.actId);
  if (!row) throw new Error(`ActivityConfigData has no event ${CujuData.actId}`);
  const startTime = (CujuData.getActivityTime()?.startTs ?? 0) as number;
  const mailCount = player.record.MailMgr.Mails.size;
  const { RunTime } = row;
  onTestFinished(() => {
    row.RunTime = RunTime;
  });
  row.RunTime = (getNowInSeconds() - startTime + 30) / 60;
  await game.openWindow("cuju_reward_select_window");
  window.onClickShop();
  await game.play(32);
  const windows = ["cuju_main_window", "cuju_reward_select_window", "activity_shop"];
  expect(windows.flatMap((name) => ViewFactory.findView(name))).toEqual([]);
  await play.change(() => play.services.service.bringUpToDate(player));
  expect(player.record.MailMgr.Mails.size).toBe(mailCount + 1);
  expect(getProgress().Level).toBe(1);
  expect(getProgress().ConsumeItemCnt).toBe(0);
  expect(CujuData.getMinReward().maxNum).toBe(1);
  expect(() => handlers.CujuProgressAward?.(player, {}, []), "claim after the end").toThrow("JustEnded");
});

function succeeds(work: () => unknown) {
  try {
    work();
    return true;
  } catch {
    return false;
  }
}
