import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { clock } from "#engine/clock";
import type { Node } from "#engine/node";
import { UltimateAdventurerData as data } from "#scripts/adventurer/ultimate_adventurer_data";
import type { UltimateAdventurerEventWindow } from "#scripts/adventurer/ultimate_adventurer_event_window";
import type { UltimateAdventurerRankWindow } from "#scripts/adventurer/ultimate_adventurer_rank_window";
import type { UltimateAdventurerShopWindow } from "#scripts/adventurer/ultimate_adventurer_shop_window";
import type { UltimateAdventurerTaskWindow } from "#scripts/adventurer/ultimate_adventurer_task_window";
import type { UltimateAdventurerWarmUp } from "#scripts/adventurer/ultimate_adventurer_warm_up";
import type { UltimateAdventurerWindow } from "#scripts/adventurer/ultimate_adventurer_window";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { AdventurerRankInfo } from "#scripts/entity/adventurer_records";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";
import { findNodeAt, getTextAt, isLit } from "../support/screen_contents";

/** Start of the second season. */
const SEASON_START_MS = new Date(2027, 0, 4).getTime();
const PACTS_STAGE_ID = 220110061;

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  game.clock.advance(SEASON_START_MS + TIME_ONE_HOUR_MSEC - clock.now());
  play = await playUnlockedGame(game);
  const { record } = play.player;
  record.MaxProgress = 220102111;
  record.UgcManager.serverOpenTime = SEASON_START_MS - 20 * TIME_ONE_DAY_MSEC;
  await updateServer();
}, 60_000);

beforeEach(() => resetGame(game));

/** Makes the server check the time and send all changes. */
async function updateServer() {
  play.services.service.settleOnlinePlayers();
  await game.play(0.5);
}

async function advanceClock(time: number) {
  game.clock.advance(time);
  await updateServer();
}

const findSeasonWindow = <Window extends BaseWindow>(name: string) =>
  game.findWindow<Window>(`ultimate_adventurer_${name}`);

async function openSeason() {
  void data.showWindow();
  return findSeasonWindow<UltimateAdventurerWindow>("window");
}

async function tap(window: BaseWindow, path: string) {
  game.tap(window.node.find(path) as Node);
  await game.play(0.5);
}

const getRowIds = (list: CommonTableView) =>
  (list.getCellDatalist() ?? []).map((row) => (row as { ID: number }).ID);

/** Completes a task in the server's record. */
async function completeQuest(id: number) {
  const task = play.player.record.GameSimpleTaskManager.get(id);
  if (task) task.count = 100_000;
  await updateServer();
}

async function closeRewards() {
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
}

// The tests go through a season, the break and the next season, because time can't be turned back.
describe("two seasons in a row", { shuffle: false }, () => {
  it("shows the current stage, and grants the rewards for its goals", async () => {
    // The login completes the day's first quest, so the badge is lit before the player opens the event.
    expect(isLit(RedDotKey.AdventurerDailyTask)).toBe(true);
    expect(data.getAdventurerActId()).toBe(2);
    const window = await openSeason();
    expect(window.stageNameLabel.text).toBe("Stage 1");
    expect(window.rankLabel.text).toBe("Not\nRanked");
    expect(window.rankHintLabel.text).toBe("Reach 20000 points to enter the ranking");
    expect(window.tabs.tabs.map(({ isChecked }) => isChecked)).toEqual([true, false, false, false]);
    const [first, second, ...others] = getRowIds(window.list);
    for (const goal of [first, second]) await completeQuest(goal);
    expect(isLit(RedDotKey.AdventurerStageTask)).toBe(true);
    expect(window.tabs.badges[0].active).toBe(true);
    await game.waitUntil(() => window.list.itemInitCompleted);
    // Claims both rewards before the first response arrives.
    const getRows = () => window.list.getVisibleCellList().map(({ node }) => node);
    for (const row of getRows().slice(0, 2)) game.tap(findNodeAt(row, "get_reward:but"));
    for (let attempt = 0; attempt < 2; attempt++) await closeRewards();
    expect(getRowIds(window.list)).toEqual([second, ...others, first]);
    expect(window.scoreLabel.text).toBe("1500");
    expect(isLit(RedDotKey.AdventurerStageTask)).toBe(false);
    expect(getRows().filter((row) => findNodeAt(row, "get_reward:but.redpoint").active)).toEqual([]);

    await tap(window, "tabs.Toggle3");
    expect(window.stageNameLabel.text).toBe("Stage 3");
    expect(window.stateLabel.text).toBe("(Not Started)");
    await tap(window, "tabs.Toggle4");
    expect(window.emptyText.text).toBe("Reach 20000 points to enter the ranking");
    await tap(window, "doors.event.inner:but");
    const events = await findSeasonWindow<UltimateAdventurerEventWindow>("event_window");
    expect(events.list.getCellDatalist()?.length).toBe(5);
    expect(events.state.text).toBe("Not Started");
    expect(events.time.active).toBe(false);
  });

  it("offers daily tasks, packs for the stage, and a free pack", async () => {
    const window = await openSeason();
    await tap(window, "doors.daily.inner:but");
    const daily = await findSeasonWindow<UltimateAdventurerTaskWindow>("task_window");
    const [signIn, ...others] = getRowIds(daily.list);
    await game.waitUntil(() => daily.list.itemInitCompleted);
    await play.setItemCount(data.getItemId(), 19_900);
    await tap(daily, "window.list.view.content.ultimate_adventurer_task_item.get_reward:but");
    await closeRewards();
    expect(getRowIds(daily.list)).toEqual([...others, signIn]);
    expect(window.rankLabel.text, "these points are enough for a rank").toMatch(/^\d+$/);
    expect(window.rankHintLabel.text).toBe("");
    daily.close();

    const getOffers = ({ list }: UltimateAdventurerShopWindow) => list.getCellDatalist() as readonly object[];
    const openShop = async () => {
      await tap(window, "doors.shop.inner:but");
      const shop = await findSeasonWindow<UltimateAdventurerShopWindow>("shop_window");
      await game.waitUntil(() => shop.list.itemInitCompleted);
      return shop;
    };
    const earlyShop = await openShop();
    expect(getOffers(earlyShop)).toEqual([{ freeGift: 23 }]);
    earlyShop.close();
    await play.change(() => Object.assign(play.player.record, { MaxProgress: PACTS_STAGE_ID }));
    const shop = await openShop();
    const listOffers = () => getOffers(shop);
    expect(listOffers().length).toBe(6);
    expect(listOffers()[0]).toEqual({ freeGift: 23 });
    expect(isLit(RedDotKey.AdventurerFreeGift)).toBe(true);
    expect(getTextAt(shop, "window.list.view.content.ultimate_adventurer_shop_item.limit:lab")).toMatch(
      /\(0\/1\)$/,
    );
    await tap(shop, "window.list.view.content.ultimate_adventurer_shop_item.buy:but");
    await closeRewards();
    expect(listOffers().at(-1)).toEqual({ freeGift: 23 });
    expect(isLit(RedDotKey.AdventurerFreeGift)).toBe(false);
  });

  it("shows a break between two seasons, and opens the next season by itself", async () => {
    await play.setItemCount(data.getItemId(), 30_000);
    const window = await openSeason();
    expect(window.rankLabel.text).toMatch(/^\d+$/);
    await tap(window, "doors.shop.inner:but");
    const shop = await findSeasonWindow("shop_window");
    await advanceClock(7 * TIME_ONE_DAY_MSEC);
    await game.play(2);
    expect(window.isShow).toBe(false);
    expect(shop.isShow).toBe(false);
    const warmUp = await findSeasonWindow<UltimateAdventurerWarmUp>("warm_up");
    expect(warmUp.head.active).toBe(true);
    const [days, hours] = warmUp.digits;
    expect(days.text).toBe("6");
    expect(hours.text).toBe("22");
    await tap(warmUp, "doors.reward:but");
    const ranking = await findSeasonWindow<UltimateAdventurerRankWindow>("rank_window");
    expect(ranking.rewards.active).toBe(true);
    expect(ranking.time.active).toBe(false);
    expect(ranking.ownReward.none.active).toBe(false);
    ranking.close();

    // Waits for the first second of the season, when the server still reports the previous one.
    await advanceClock(SEASON_START_MS + 14 * TIME_ONE_DAY_MSEC - clock.now() - 1500);
    for (let second = 0; second < 4; second++) {
      await game.play(0.5);
      await updateServer();
    }
    const next = await findSeasonWindow<UltimateAdventurerWindow>("window");
    expect(warmUp.isShow).toBe(false);
    expect(next.stageNameLabel.text).toBe("Stage 1");
    expect(data.getAdventurerActId()).toBe(1);
    expect(next.datesLabel.text).toBe("2027/01/18-2027/01/24");
    expect(next.stateLabel.text).toEqual(expect.stringMatching(/^\(/));
    expect(next.rankLabel.text).toBe("Not\nRanked");
  });

  it("enables the links to a stage's goals when the stage begins, even in an open window", async () => {
    const window = await openSeason();
    await tap(window, "tabs.Toggle2");
    const hasLink = () =>
      findNodeAt(window, "board.list.view.content.ultimate_adventurer_target_item.goto:but").active;
    await game.waitUntil(() => window.list.itemInitCompleted);
    expect(hasLink()).toBe(false);
    await tap(window, "doors.shop.inner:but");
    const shop = await findSeasonWindow<UltimateAdventurerShopWindow>("shop_window");
    const packs = shop.list.getCellDatalist();
    await advanceClock(data.getStageStartTime(data.onClickStage) * 1000 - clock.now());
    await game.play(2);
    expect(hasLink()).toBe(true);
    expect(shop.list.getCellDatalist(), "the packs of the new stage").not.toEqual(packs);
    shop.close();

    await tap(window, "board.list.view.content.ultimate_adventurer_target_item.goto:but");
    const forge = await game.findWindow<BaseWindow>("artifact_forge_window");
    await play.setItemCount(data.getItemId(), 30_000);
    forge.close();
    const after = await findSeasonWindow<UltimateAdventurerWindow>("window");
    await game.play(0.5);
    expect(after.rankLabel.text, "points won in another window count").toMatch(/^\d+$/);

    // The ranking is the only goal of the last stage.
    await tap(after, "tabs.Toggle4");
    const getRankedScore = () =>
      (after.list.getCellDatalist() as readonly AdventurerRankInfo[]).find(
        ({ Uid }) => Uid === play.player.id,
      )?.Score;
    const before = Number(getRankedScore());
    await play.setItemCount(data.getItemId(), 31_000);
    await game.play(0.5);
    expect(getRankedScore()).toBe(before + 1000);
  });

  it("changes the tasks every day, even in an open window", async () => {
    await tap(await openSeason(), "doors.daily.inner:but");
    const daily = await findSeasonWindow<UltimateAdventurerTaskWindow>("task_window");
    const first = getRowIds(daily.list);
    await advanceClock(TIME_ONE_DAY_MSEC);
    await game.play(1.1);
    expect(getRowIds(daily.list)).not.toEqual(first);
  });
});
