import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { Log } from "#scripts/client_core/reports/log";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import mining_rank_data, { RankChangeType } from "#scripts/mine/mining_rank_data";
import { MiningRankTableItem } from "#scripts/mine/mining_rank_table_item";
import type { MiningRankView } from "#scripts/mine/mining_rank_view";
import { sendRequest } from "#scripts/protocol/send_request";
import { scoreOres } from "#server/game/contests/mine_championship";
import { digLeague } from "#server/game/contests/mine_championship_league";
import { parseDateMs } from "#server/game/days";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { clock as device } from "../client_core/scripted_connections";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const COPPER_ORE_TYPE = 1;
const GOLD_PILE_ORE_TYPE = 6;
/** Duration of a season, without the break after it. */
const SEASON_MS = 43 * TIME_ONE_HOUR_MSEC;
/** Duration of a season, including the break after it. */
const ROUND_MS = 72 * TIME_ONE_HOUR_MSEC;

let game: OpenGame;
let player: Player;
let services: RealServices;

const setClock = (milliseconds: number) => device.shiftWallClock(milliseconds - clock.now());

beforeAll(async () => {
  game = await openGame();
  setClock(parseDateMs("2027-01-06 10:00:00"));
  ({ player, services } = await playUnlockedGame(game));
  Object.assign(player.record.MineManager, { Deep: 200, DeepEnd: 250 });
  services.service.settleOnlinePlayers();
  await game.play(3);
}, 60_000);

/** Starts each test an hour into a new season. */
beforeEach(async () => {
  await resetGame(game);
  setClock(digLeague.getState(player.record).begin * 1000 + ROUND_MS + TIME_ONE_HOUR_MSEC);
  await sync();
});

async function sync() {
  services.service.settleOnlinePlayers();
  await game.play(0.2);
}

const requestRanks = async () => {
  const response = mining_rank_data.requestRankInfo();
  await game.play(0.3);
  return response;
};

async function openRanks() {
  void mining_rank_data.showWindow();
  const window = await game.findWindow<MiningRankView>("mining_rank_view");
  await game.play(0.3);
  return window;
}

it("ranks a division, introduces itself once per season, and explains the score", async () => {
  scoreOres(player, [COPPER_ORE_TYPE, COPPER_ORE_TYPE, GOLD_PILE_ORE_TYPE, 0, 12]);
  await sync();
  const window = await openRanks();
  (await game.findWindow<MiningRankView>("mining_rank_first_window")).close();
  await game.play(0.5);
  const { rankInfo, selfIdx } = mining_rank_data;
  expect(rankInfo.length).toBe(50);
  expect(rankInfo[selfIdx].Score).toBe(24);
  const scores = rankInfo.map(({ Score }) => Score);
  expect(scores).toEqual(scores.toSorted((a, b) => b - a));
  const { topTime, breakNode, gotoButton, extraReward } = window;
  // This server never gives an extra reward, so its button would do nothing.
  expect([topTime, breakNode, gotoButton, extraReward].map(({ active }) => active)).toEqual([
    true,
    false,
    true,
    false,
  ]);

  await game.tapAndWait(window.node.find("btm.box"));
  expect(window.tips.active).toBe(true);
  expect(window.counts.map(({ text }) => text)).toEqual(["2", "0", "1", "0", "0", "0"]);
  expect(window.scores[2].text).toBe("20");
  const [row] = window.table.node.getComponentsInChildren(MiningRankTableItem);
  expect(row.numberLabel.text).toBe("4");
  expect(row.change.node.active).toBe(true);
  expect(mining_rank_data.checkFirst()).toBe(false);

  await game.tapAndWait(window.gotoButton);
  await game.findWindow("mine_main_window");
});

it("shows which ranks are promoted or demoted", () => {
  const getLevelChanges = (division: number, ...ranks: number[]) => {
    Object.assign(player.record.MineChampionMgr, { SegmentId: division });
    vi.spyOn(mining_rank_data, "record" as never, "get").mockReturnValue({ SegmentId: division } as never);
    return ranks.map((idx) => mining_rank_data.getLevelChangeData(idx));
  };
  const { UP, NULL, DOWN } = RankChangeType;
  expect(getLevelChanges(1001, 0, 30, 50)).toEqual([
    { ID: 1002, change: UP },
    { ID: 1001, change: NULL },
    undefined,
  ]);
  expect(getLevelChanges(1005, 0, 10)).toEqual([
    { ID: 1005, change: NULL },
    { ID: 1004, change: DOWN },
  ]);
  Object.assign(player.record.MineChampionMgr, { SegmentId: 1001 });
});

it("gives rewards once during the break, and starts the next season in a higher division", async () => {
  const season = mining_rank_data.getVersion();
  mining_rank_data.checkFirst();
  const division = player.record.MineChampionMgr.SegmentId;
  scoreOres(
    player,
    Array.from({ length: 10 }, () => GOLD_PILE_ORE_TYPE),
  );
  setClock(clock.now() + SEASON_MS);
  await sync();
  await requestRanks();
  expect(mining_rank_data.getRewardStatus()).toEqual(RewardStatus.CanRecevie);
  expect(mining_rank_data.getVersion()).toEqual(season);
  expect(mining_rank_data.isRed()).toBe(true);
  const isDue = vi.spyOn(mining_rank_data, "getEveryDayRed").mockReturnValue(false);
  const claim = () => sendRequest("Get_Mine_Champion_Rewards", { RewardType: 1 });
  const responses = [claim(), claim()];
  await game.play(0.3);
  expect((await Promise.all(responses)).map(({ Code }) => Code)).toEqual([Code.Ok, Code.AlreadyClaimed]);
  expect(mining_rank_data.getRewardStatus()).toBe(RewardStatus.HasRecevie);
  expect(mining_rank_data.isRed()).toBe(false);
  isDue.mockReturnValue(true);
  expect(mining_rank_data.isRed()).toBe(true);

  const window = await openRanks();
  setClock(clock.now() + ROUND_MS - SEASON_MS);
  await sync();
  const { SegmentId, Score, RewardStatistics } = player.record.MineChampionMgr;
  expect(SegmentId).toEqual(division + 1);
  expect(Score).toBe(0);
  expect(RewardStatistics.keys()).toEqual([]);
  // An open window shows the new ranking.
  await game.play(2);
  expect(window.table.getCellDatalist()).toEqual(mining_rank_data.getNormalPlayerList());
});

it("isn't reported as over if the connection is lost", async () => {
  const box = vi.spyOn(GF, "msgBox");
  services.disconnect();
  void mining_rank_data.showWindow();
  await game.play(3);
  services.reconnect();
  await game.findWindow("mining_rank_view");
  expect(box).not.toHaveBeenCalled();
});

it("tells players without a score that the season is over", async () => {
  setClock(clock.now() + SEASON_MS);
  await sync();
  void mining_rank_data.showWindow();
  await game.findWindow("msg_box_window");
  expect(mining_rank_data.isValid).toBe(false);
  expect(mining_rank_data.getRewardStatus()).toEqual(RewardStatus.UnDone);
  // The next login on that day doesn't show the badge again either.
  mining_rank_data.hasRequest = false;
  expect(mining_rank_data.isRed()).toBe(false);
  const log = vi.spyOn(Log, "e").mockReturnValue();
  const chosen = mining_rank_data.setShowRole(19010999);
  await game.play(0.3);
  expect(await chosen).toBe(false);
  expect(log).toHaveBeenCalledTimes(1);
});
