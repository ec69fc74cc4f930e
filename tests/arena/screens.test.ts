import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { clock } from "#engine/clock";
import type { ArenaPvpChallengeItem } from "#scripts/arena/arena_pvp_challenge_item";
import type { ArenaPvpChallengeWindow } from "#scripts/arena/arena_pvp_challenge_window";
import type { ArenaPvpMainWindow } from "#scripts/arena/arena_pvp_main_window";
import type { ArenaPvpRecordItem } from "#scripts/arena/arena_pvp_record_item";
import type { ArenaPvpRecordWindow } from "#scripts/arena/arena_pvp_record_window";
import type { ArenaPvpResultWindow } from "#scripts/arena/arena_pvp_result_window";
import type { ArenaPvpRewardWindow } from "#scripts/arena/arena_pvp_reward_window";
import type { ComExchangeWindow } from "#scripts/arena/com_exchange_window";
import GameDataPvpArena from "#scripts/arena/gamedata_pvp_arena";
import pvp_data from "#scripts/arena/pvp_data";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { ArenaPvpFightDetailsWindow } from "#scripts/commons/fights/arena_pvp_fight_details_window";
import { GameEntity } from "#scripts/entity/game_entity";
import { BannerListItemCommon } from "#scripts/events/banner_list_item_common";
import type { BannerListWindow } from "#scripts/events/banner_list_window";
import type { FightPvpView } from "#scripts/fight/fight_pvp_view";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { getOrCreateStack } from "#server/game/bag";
import { parseDateMs } from "#server/game/days";
import { GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { clock as device } from "../client_core/scripted_connections";
import { sendRequest } from "../server/game/new_player";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const TICKET_ID = 11021006;
const arena = GameDataPvpArena.instance;

let game: OpenGame;
let player: Player;
let services: RealServices;
/** Number of players in the player's group, of whom 50 are inhabitants. */
let groupSize = 51;

beforeAll(async () => {
  game = await openGame();
  // Start on a Tuesday morning, when the arena is open.
  device.shiftWallClock(parseDateMs("2027-01-05 09:00:00") - clock.now());
  ({ player, services } = await playUnlockedGame(game));
  SystemInfo.guideOpen = 0;
  // Lets the windows that open at login appear first.
  await game.play(3);
}, 60_000);

beforeEach(() => resetGame(game));

async function openArena() {
  pvp_data.showWindow();
  return findMainWindow();
}

async function findMainWindow() {
  const main = await game.findWindow<ArenaPvpMainWindow>("arena_pvp_main_window");
  await game.waitUntil(() => main.list.itemInitCompleted && arena.MemberCount > 0);
  return main;
}

async function openOpponents() {
  const main = await openArena();
  await game.tapAndWait(main.challengeButton.node);
  const window = await game.findWindow<ArenaPvpChallengeWindow>("arena_pvp_challenge_window");
  await game.waitUntil(() => window.list.getVisibleCellList().length === 5);
  return { main, window, items: window.list.getVisibleCellList() as ArenaPvpChallengeItem[] };
}

/** Waits for the replay to begin, and skips it. */
async function skipFight() {
  const view = await game.waitUntil(() => {
    const found = GameViewFactory.findView("fight_pvp_view")[0]?.getMainComp() as FightPvpView | undefined;
    return found?.isShow ? found : undefined;
  });
  await game.play(0.5);
  view.onSkip();
  return game.findWindow<ArenaPvpResultWindow>("arena_pvp_result_window");
}

it("the arena closes if the player has no league, but stays open after a lost connection", async () => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  const c2sGetArenaInfo = vi.spyOn(arena, "c2sGetArenaInfo");
  vi.spyOn(arena, "SortedRankList", "get").mockReturnValue([]);
  const staysAfter = async (Code: number) => {
    c2sGetArenaInfo.mockResolvedValueOnce({ Code } as never);
    ViewFactory.popWindow("arena_pvp_main_window");
    await game.play(2);
    return ViewFactory.findView("arena_pvp_main_window").length > 0;
  };
  expect(await staysAfter(CONNECTION_LOST)).toBe(true);
  expect(tips.mock.calls).toEqual([]);
  closeAllWindows();
  expect(await staysAfter(3)).toBe(false);
  expect(tips.mock.calls).toEqual([["i18n_11210"]]);
  for (const mock of [tips, c2sGetArenaInfo]) mock.mockRestore();
});

it("a fight shows its result, and leads back to the list of opponents", async () => {
  const { main, window, items } = await openOpponents();
  const earlierScore = arena.CurrScore;
  expect(arena.MemberCount).toBe(groupSize);
  expect(main.waiting.active).toBe(false);
  expect(main.ownRow.node.active).toBe(true);
  expect(main.podium.places.map(({ none }) => none.active)).toEqual([false, false, false]);
  expect(main.seasonLabel.text).toBe("Season ends in 5 Days 12 h");
  // The player is shown next to the selected opponent.
  await game.tapAndWait(items[2].node.getChildByName("row"));
  expect(items.map(({ chosenMark }) => chosenMark.active)).toEqual([false, false, true, false, false]);
  expect(window.otherNameLabel.text).toBe(items[2].nameLabel.text);

  await game.tapAndWait(items[2].node.getChildByName("btn"));
  // Waits until the whole fight has been shown.
  const result = await game.findWindow<ArenaPvpResultWindow>("arena_pvp_result_window");
  const { FightResult, SelfScore } = arena.fightResult ?? {};
  expect(result.victory.active).toBe(FightResult === 1);
  expect(Number(result.ownScoreLabel.text)).toBe(SelfScore);
  expect(Number(result.total.text)).toBe(earlierScore + Number(SelfScore));

  await game.tapAndWait(result.node.find("window.details:but"));
  const details = await game.findWindow<ArenaPvpFightDetailsWindow>("arena_pvp_fight_details_window");
  const damage = details.attack.gloops[0].values[0].text;
  expect(damage).not.toBe("0");
  details.close();
  await game.tapAndWait(result.node.find("window.sure:but"));
  await game.findWindow("arena_pvp_challenge_window");
}, 60_000);

it("the opponents can be replaced for free, but quick taps never spend diamonds on that", async () => {
  const { window } = await openOpponents();
  const diamonds = getOrCreateStack(player.record, GEM_ID);
  diamonds.Count = 1000;
  services.service.deliver();
  await game.play(0.5);
  for (let taps = 0; taps < 6; taps++) {
    game.tap(window.refreshButton.node);
    await game.play(0.25);
  }
  expect(diamonds.Count).toBe(1000);
  expect(window.cost.text).toBe("100");
  await game.play(1);
  await game.tapAndWait(window.refreshButton.node);
  expect(diamonds.Count).toBe(900);
  vi.spyOn(arena, "isCanChallengeTime").mockReturnValue(false);
  await game.play(1);
  await game.tapAndWait(window.refreshButton.node);
  expect(diamonds.Count, "no paid refresh while the arena is closed").toBe(900);
}, 60_000);

it("the arena opens from its banner, and closes the list of banners", async () => {
  const banners = await game.openWindow<BannerListWindow>("banner_list_window", { listType: 2 });
  await game.waitUntil(() => banners.list.itemInitCompleted);
  const rows = banners.list.getCellDatalist() as { ActType: string }[];
  banners.list.scrollToIndexItem(rows.findIndex(({ ActType }) => ActType === "battleArena"));
  await game.play(0.5);
  const banner = banners.node
    .getComponentsInChildren(BannerListItemCommon)
    .find((item) => item.getId() === 8);
  await game.tapAndWait(banner?.getGotoNode());
  await findMainWindow();
  expect(banners.isShow).toBe(false);
}, 60_000);

it("the list of fights shows attackers, and opens again after a revenge", async () => {
  await openArena();
  const record = {
    TargetId: arena.SortedRankList.find(({ ID }) => ID !== player.id)?.ID,
    Score: -12,
    Corp: 2,
  };
  const time = Math.floor(clock.now() / 1000);
  player.record.ArenaInfo.BattleRecord.add(time, Object.assign(new GameEntity.GameArenaRecord(), record));
  services.service.deliver();
  await game.play(0.3);
  expect(arena.isHaveNewRecord()).toBe(true);
  const window = await game.openWindow<ArenaPvpRecordWindow>("arena_pvp_record_window");
  expect(arena.isHaveNewRecord()).toBe(false);
  const [item] = await game.waitUntil(() => {
    const cells = window.list.getVisibleCellList() as ArenaPvpRecordItem[];
    return cells.length > 0 ? cells : undefined;
  });
  expect(item.scoreLabel.text).toBe("-12");
  expect(item.revenge.active).toBe(true);
  expect(item.defense.active).toBe(true);
  await game.tapAndWait(item.revenge);
  const result = await skipFight();
  await game.tapAndWait(result.node.find("window.sure:but"));
  await game.findWindow("arena_pvp_record_window");
  expect(arena.getRecord(time)?.RevengeFlag).toBe(1);
}, 60_000);

it("an attack by a player who has just joined the league is shown, with the changed score", async () => {
  const main = await openArena();
  const friend = createPlayer(services.players, 8);
  friend.record.MsgReadFromBuffer(player.record.MsgWriteAll(), true);
  Object.assign(friend.record, { PlayerUid: 8, ArenaInfo: new GameEntity.GameArenaInfo() });
  friend.record.StringPropMgr.nick = "Newcomer";
  settle(friend);
  sendRequest(friend, "ArenaRankInfo", { kingRank: 0 });
  groupSize++;
  friend.record.ArenaInfo.CurrChallengeList.add(player.id, 1);
  expect(sendRequest(friend, "ArenaChallenge", { TargetPlayerId: player.id, RevengeRecordId: 0 }).Code).toBe(
    Code.Ok,
  );
  services.service.deliver();
  await game.play(0.5);
  expect(main.ownRow.scoreLabel.text).toBe(`${arena.CurrScore}`);
  const window = await game.openWindow<ArenaPvpRecordWindow>("arena_pvp_record_window");
  const [item] = await game.waitUntil(() => {
    const cells = window.list.getVisibleCellList() as ArenaPvpRecordItem[];
    return cells.length > 0 ? cells : undefined;
  });
  expect(item.nameLabel.text).toBe("Newcomer");
}, 60_000);

it("a player without free fights and tickets can buy tickets, and sees how many they have", async () => {
  vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  getOrCreateStack(player.record, GEM_ID).Count = 250;
  getOrCreateStack(player.record, TICKET_ID).Count = 0;
  services.service.deliver();
  await game.play(0.5);
  vi.spyOn(arena, "TodayChallengeTimes", "get").mockReturnValue(arena.FreeFightTimes);
  const { main, items } = await openOpponents();
  expect(items[0].free.active).toBe(false);
  expect(items[0].ticket.active).toBe(true);
  await game.tapAndWait(items[0].node.getChildByName("btn"));
  const shop = await game.findWindow<ComExchangeWindow>("com_exchange_window");
  await game.tapAndWait(shop.node.find("window.max:but"));
  await game.tapAndWait(shop.node.find("window.sure:but"));
  await game.play(0.5);
  expect(arena.getOwnCostItemCount()).toBe(2);
  expect(getOrCreateStack(player.record, GEM_ID).Count).toBe(50);
  expect(main.cost.text).toBe("2");
}, 60_000);

it("the rewards of each league are shown, with the player's rank marked in their own", async () => {
  await openArena();
  const window = await game.openWindow<ArenaPvpRewardWindow>("arena_pvp_reward_window");
  await game.waitUntil(() => window.list.getVisibleCellList().length > 0);
  expect(window.back.node.active).toBe(false);
  expect(window.nextButton.node.active).toBe(true);
  expect(window.ownLeague.active).toBe(true);
  const getRows = () => window.list.getCellDatalist() as { isOwn: boolean }[];
  expect(getRows().filter(({ isOwn }) => isOwn)).toHaveLength(1);
  await game.tapAndWait(window.nextButton.node);
  expect(window.ownLeague.active).toBe(false);
  expect(getRows().some(({ isOwn }) => isOwn)).toBe(false);
});

it("a player who is waiting for a new season sees its league when it begins", async () => {
  const pass = async (time: string, seconds: number) => {
    device.shiftWallClock(parseDateMs(time) - clock.now());
    for (let second = 0; second < seconds; second++) {
      services.service.settleOnlinePlayers();
      await game.play(1);
    }
  };
  // The other tests need an open arena, and a player in the lowest league.
  onTestFinished(async () => {
    player.serverState.arena = undefined;
    player.record.ArenaInfo = new GameEntity.GameArenaInfo();
    groupSize = 51;
    await pass("2027-01-12 09:00:00", 3);
  });
  // Players join a league when they open the arena for the first time.
  await openArena();
  closeAllWindows();
  await pass("2027-01-10 21:30:00", 1);
  await openArena();
  const getBestScore = () => arena.SortedRankList[0].Score;
  expect(getBestScore()).toBeGreaterThan(1000);
  await pass("2027-01-11 05:59:58", 5);
  expect(getBestScore()).toBe(1000);
}, 60_000);
