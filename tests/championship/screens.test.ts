import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { ProgressChampionRankWindow } from "#scripts/championship/progress_champion_rank_window";
import { getZoneText } from "#scripts/championship/progress_champion_rank_window";
import type { ProgressChampionRewardWindow } from "#scripts/championship/progress_champion_reward_window";
import type { ProgressChampionRoleWindow } from "#scripts/championship/progress_champion_role_window";
import { RACE_VIEW, selectDefaultRunners, startRace } from "#scripts/championship/race";
import type { RunChampionshipFightView } from "#scripts/championship/run_championship_fight_view";
import type { RunChampionshipNewrecordWindow } from "#scripts/championship/run_championship_newrecord_window";
import type { RunChampionshipRankCell } from "#scripts/championship/run_championship_rank_cell";
import run_championship_rank_data from "#scripts/championship/run_championship_rank_data";
import type { RunChampionshipRankRoleWindow } from "#scripts/championship/run_championship_rank_role_window";
import type { RunChampionshipRankWindow } from "#scripts/championship/run_championship_rank_window";
import { markSeasonSeen } from "#scripts/championship/season_mark";
import { ServerChallengeData } from "#scripts/championship/server_challenge_data";
import { getStageLabels } from "#scripts/championship/stage_labels";
import { core } from "#scripts/client_core/modules/core_module";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameEntity } from "#scripts/entity/game_entity";
import { BannerListItemCommon } from "#scripts/events/banner_list_item_common";
import type { BannerListWindow } from "#scripts/events/banner_list_window";
import { FightManager } from "#scripts/fight/fight_manager";
import { returnToMainLine } from "#scripts/fight/main_line";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { RewardItem } from "#scripts/global/items/reward_item";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { addGloop } from "#server/game/bag";
import { parseDateMs } from "#server/game/days";
import type { Player } from "#server/game/player";
import { clock as device } from "../client_core/scripted_connections";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const OTHER_GLOOP_IDS = [19010002, 19010003, 19010004];
/** A time in the first hours of a season. */
const SEASON_START = "2026-12-25 07:00:00";

let game: OpenGame;
let player: Player;
let services: RealServices;

beforeAll(async () => {
  game = await openGame();
  setTime(SEASON_START);
  ({ player, services } = await playUnlockedGame(game));
  for (const id of OTHER_GLOOP_IDS) addGloop(player.record, id);
  for (const prop of [player.record.AttackProp, player.record.HpProp]) prop.Level = 30_000_000;
  services.service.deliver();
  // A window announces the large gain in power.
  await game.findWindow("fp_big_change_window");
  await game.play(3);
}, 60_000);

/** Begins each test on the main line, in a new season and a new round. The player knows about both. */
beforeEach(async () => {
  returnToMainLine();
  await resetGame(game);
  setTime(SEASON_START);
  const { record, serverState } = player;
  record.MaxProgress = 220301011;
  record.ChampionMgr = new GameEntity.GameChampionManager();
  record.ProgressChampionMgr = new GameEntity.GameProgressChampionManager();
  // Also forget the time of the last fights, which may be later.
  Object.assign(serverState, { runs: undefined, progress: undefined, usedUntil: undefined });
  services.service.settleOnlinePlayers();
  await game.play(0.5);
  run_championship_rank_data.checkIsNewSeason(true);
  ServerChallengeData.checkFirst();
  // The result of a race has opened the ranking when it was closed.
  closeAllWindows();
  await game.play(0.5);
});

const setTime = (text: string) => device.shiftWallClock(parseDateMs(text) - clock.now());

const findRankWindow = () => game.findWindow<RunChampionshipRankWindow>("run_championship_rank_window");

async function tapBanner(event: string) {
  const banners = await game.openWindow<BannerListWindow>("banner_list_window", { listType: 2 });
  await game.waitUntil(() => banners.list.itemInitCompleted);
  const rows = banners.list.getCellDatalist() as { ActType: string; ID: number }[];
  const index = rows.findIndex(({ ActType }) => ActType === event);
  banners.list.scrollToIndexItem(index);
  await game.play(0.5);
  const items = banners.node.getComponentsInChildren(BannerListItemCommon);
  await game.tapAndWait(items.find((item) => item.getId() === rows[index].ID)?.getGotoNode());
  return banners;
}

async function openRanks() {
  void run_championship_rank_data.tryOpenRunChampionWindow();
  const ranks = await findRankWindow();
  await game.waitUntil(() => ranks.list.itemInitCompleted);
  return ranks;
}

it("leads from the banner through a race to its result, and back to the main line", async () => {
  markSeasonSeen(0);
  expect(run_championship_rank_data.isRed()).toBe(true);
  const banners = await tapBanner("RunChampionships");
  const ranks = await findRankWindow();
  // A new season is announced at the player's first visit.
  const season = await game.findWindow<RunChampionshipRankWindow>("run_championship_rank_begion_window");
  expect(season.list.getCellDatalist()).toContainEqual(expect.objectContaining({ first: 1, last: 1 }));
  season.close();
  await game.play(0.5);
  expect(banners.isShow).toBe(false);
  expect(run_championship_rank_data.isRed()).toBe(false);
  expect(ranks.ownRow.numberLabel.text).toBe("31");
  expect(ranks.ownRow.scoreLabel.text).toBe("0M");
  const [fourth] = ranks.list.getVisibleCellList() as RunChampionshipRankCell[];
  expect(fourth.numberLabel.text).toBe("4");

  await game.tapAndWait(ranks.runButton.node);
  const view = await game.waitUntil(() => {
    const found = GameViewFactory.findView("run_championship_fight_view")[0]?.getMainComp();
    return (found as RunChampionshipFightView | undefined)?.isShow
      ? (found as RunChampionshipFightView)
      : undefined;
  });
  // The question that follows a purchase must wait until the race is over.
  ShopData.checkBindAccount();
  await game.waitUntil(() => player.record.ChampionMgr.Score >= 40);
  await game.play(2);
  expect(core.UIUtils.showModal, "no message box during a race").not.toHaveBeenCalled();
  expect(FightManager.getCurrentType()).toBe(AppConst.TournamentType);
  expect(Number.parseInt(`${view.hintLabel.text}`, 10)).toBeGreaterThanOrEqual(38);
  await game.tapAndWait(view.leaveButton.node);
  const result = await game.findWindow<RunChampionshipNewrecordWindow>("run_championship_newrecord_window");
  const { Score } = player.record.ChampionMgr;
  expect(result.score.text).toBe(`${Score}M`);
  expect(result.record.active).toBe(true);
  await game.waitUntil(() => FightManager.getCurrentType() === AppConst.MainFieldType);
  await game.tapAndWait(result.node.find("window.sure:but"));
  const after = await findRankWindow();
  expect(after.ownRow.scoreLabel.text).toBe(`${Score}M`);
  after.close();
  await game.play(1);
  expect(core.UIUtils.showModal).toHaveBeenCalledOnce();
}, 120_000);

it("ends with its result when a page of the hall opens", async () => {
  void startRace([]);
  await game.waitUntil(() => FightManager.getCurrentType() === AppConst.TournamentType);
  Jump.to(JumpTarget.PersonalView);
  await game.findWindow("run_championship_newrecord_window");
  await game.waitUntil(() => FightManager.getCurrentType() === AppConst.MainFieldType);
});

it("shows the total distance even if the last response was lost with the connection", async () => {
  const { ChampionMgr } = player.record;
  const before = ChampionMgr.Score;
  void startRace([]);
  await game.waitUntil(() => FightManager.getCurrentType() === AppConst.TournamentType);
  expect(GameViewFactory.getAllViews(true)[0].className, "the race is on top").toBe(RACE_VIEW);
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  await game.waitUntil(() => ChampionMgr.Score > before);
  services.disconnect();
  vi.mocked(core.TCP.decodeMessage).mockRestore();
  services.reconnect();
  const result = await game.findWindow<RunChampionshipNewrecordWindow>("run_championship_newrecord_window");
  expect(result.score.text).toBe(`${ChampionMgr.Score}M`);
  expect(result.record.active).toBe(true);
}, 60_000);

it("limits the runners to the division's slots, and lets the player choose the gloop on the podium", async () => {
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  const ranks = await openRanks();
  await game.tapAndWait(ranks.node.find("sheet.runners.inner:but"));
  const window = await game.findWindow<RunChampionshipRankRoleWindow>("run_championship_rank_role_window");
  run_championship_rank_data.upRunRoles.splice(0);
  for (const id of [19010001, ...OTHER_GLOOP_IDS]) run_championship_rank_data.updateUpRunRoles(id);
  expect(run_championship_rank_data.upRunRoles).toEqual([19010001, 19010002, 19010003]);
  expect(tip.mock.calls).toEqual([["i18n_1017(i18n_5375)"]]);
  expect(window.cells.map(({ node, lock }) => node.activeInHierarchy && lock.active)).toEqual([
    false,
    false,
    false,
    true,
    false,
  ]);
  await game.tapAndWait(window.node.find("sheet.save:but"));
  expect(player.record.ChampionMgr.BattleBlop.values()).toEqual([19010001, 19010002, 19010003]);

  await game.tapAndWait(ranks.node.find("sheet.star.inner:but"));
  const star = await game.findWindow<RunChampionshipRankRoleWindow>("run_championship_rank_role_window");
  await game.waitUntil(() => star.list.itemInitCompleted);
  const [first] = star.list.getVisibleCellList();
  const gloop = first.node.children[1];
  await game.tapAndWait(gloop);
  await game.tapAndWait(star.node.find("sheet.save:but"));
  expect(player.record.ChampionMgr.BlopId).toBeGreaterThan(19010001);
  expect(run_championship_rank_data.getShowRoleId()).toBe(player.record.ChampionMgr.BlopId);
}, 60_000);

it("a lost connection isn't reported as the end of the season", async () => {
  const box = vi.spyOn(GF, "msgBox");
  services.disconnect();
  void run_championship_rank_data.tryOpenRunChampionWindow();
  await game.play(3);
  services.reconnect();
  await findRankWindow();
  expect(box).not.toHaveBeenCalled();
});

it("fills free slots before the start, such as those of a new division", () => {
  const { upRunRoles } = run_championship_rank_data;
  vi.spyOn(run_championship_rank_data, "getPosRoles").mockReturnValue([19010004]);
  upRunRoles.splice(0);
  selectDefaultRunners();
  expect(upRunRoles).toEqual([19010004, 19010001, 19010002]);
});

it("shows all players' progress, greets once per round, and lets the player choose an appearance", async () => {
  core.Storage.removeItem(`ProgressChampionVersion${core.UserInfo.roleId}`);
  expect(ServerChallengeData.isRed()).toBe(true);
  await tapBanner("progressChampion");
  const race = await game.findWindow<ProgressChampionRankWindow>("progress_champion_rank_window");
  const greeting = await game.findWindow<ProgressChampionRankWindow>("mining_rank_first_window");
  greeting.close();
  await game.waitUntil(() => race.table.itemInitCompleted);
  expect(ServerChallengeData.isRed()).toBe(false);
  expect(ServerChallengeData.checkFirst()).toBe(false);
  const { selfIdx, selfRankData } = ServerChallengeData;
  expect(race.ownRow.scoreLabel.text).toBe(selfRankData?.label);
  expect(race.lights.map(({ active }) => active)).toEqual([0, 1, 2].map((index) => index === selfIdx));
  expect(race.timeText.text).toBe("Round ends in:");
  await game.tapAndWait(race.node.find("btm.reward:but"));
  const rewards = await game.findWindow<ProgressChampionRewardWindow>("progress_champion_reward_window");
  const rows = rewards.list.getCellDatalist() as { isOwn: boolean }[];
  expect(rows.filter(({ isOwn }) => isOwn)).toHaveLength(1);
  rewards.close();
  const window = await game.openWindow<ProgressChampionRoleWindow>("progress_champion_role_window");
  await game.waitUntil(() => window.list.itemInitCompleted);
  const [, first, second] = window.list.getVisibleCellList()[0].node.children;
  await game.tapAndWait(second);
  const showTip = vi.spyOn(GF, "showTip");
  for (let taps = 0; taps < 2; taps++) window.onClickSave();
  game.tap(first);
  await game.play(0.5);
  expect(showTip.mock.calls, "one message for two taps").toEqual([["i18n_753"]]);
  expect(window.isShow, "stays open because of the new choice").toBe(true);
  window.onClickSave();
  await game.play(0.5);
  expect(window.isShow).toBe(false);
  expect(player.record.ProgressChampionMgr.BlopId).toBeGreaterThan(19010001);
}, 60_000);

it.each([
  [3, 1002, 35, "i18n_12792(30,i18n_12788)"],
  [3, 1002, 45, "i18n_13069(31,i18n_12786)"],
  [3, 1002, 10, "i18n_12791(i18n_12788)"],
  [3, 1004, 10, "i18n_12793"],
  [4, 1002, 10, "i18n_12793"],
])("in round %i and division %i, rank %i means %s", (Version, division, rank, text) => {
  vi.spyOn(ServerChallengeData, "record" as never, "get").mockReturnValue({ Version } as never);
  expect(getZoneText(division, rank)).toBe(text);
});

it("shows each item of a rank's reward, and passes taps on to the row", async () => {
  const reward = { Items: "11011001,15000;11070001,50" };
  vi.spyOn(ServerChallengeData, "getRankReward").mockReturnValue(reward as never);
  const race = await game.openWindow<ProgressChampionRankWindow>("progress_champion_rank_window");
  const getRewardItems = () => race.ownRow.reward.getComponentsInChildren(RewardItem);
  await game.waitUntil(() => getRewardItems().length > 0);
  await game.play(0.5);
  // The player claims their own reward by tapping the row.
  expect(getRewardItems().map(({ noClick }) => noClick)).toEqual([true, true]);
});

it("never shows a player ahead of those who are ranked higher", () => {
  const labels = getStageLabels([220201011, 220102015, 220102025, 220102017]);
  expect(labels.map((label) => label.split(" ")[1])).toEqual(["1-1", "2-1", "2-1", "2-1"]);
});

it("grants the reward for the rank between the seasons", async () => {
  player.record.ChampionMgr.Score = 40;
  Object.assign(player.serverState.runs?.now ?? {}, { score: 40 });
  services.service.deliver();
  setTime("2026-12-26 03:00:00");
  await game.waitUntil(() => run_championship_rank_data.isRed());
  // The table of prizes ends at rank 50.
  const ending = vi.spyOn(run_championship_rank_data, "getChampionEndRank");
  ending.mockReturnValue({ code: 0, selfIdx: 49 });
  expect(run_championship_rank_data.isRed()).toBe(true);
  ending.mockReturnValue({ code: 0, selfIdx: 50 });
  expect(run_championship_rank_data.isRed()).toBe(false);
  ending.mockRestore();
  const ranks = await openRanks();
  expect(ranks.runButton.node.active).toBe(false);
  expect(ranks.claimButton.node.active).toBe(true);
  expect(ranks.ownRow.glow.active).toBe(true);
  await game.tapAndWait(ranks.claimButton.node);
  const rewards = await game.findWindow<RunChampionshipRankWindow>("reward_show_window");
  rewards.close();
  await game.play(0.5);
  expect(ranks.claimButton.node.active).toBe(false);
  expect(ranks.ownRow.claimed.active).toBe(true);
  expect(ranks.breakNotice.active).toBe(true);
  expect(run_championship_rank_data.isRed()).toBe(false);

  // The next season begins while the window is open, and everybody starts again. The player's new division
  // has one more slot.
  Object.assign(player.serverState.runs?.now ?? {}, { division: 11 });
  setTime("2026-12-28 05:00:00");
  services.service.settleOnlinePlayers();
  await game.play(3);
  expect(ranks.runButton.node.active).toBe(true);
  expect(ranks.ownRow.scoreLabel.text).toBe("0M");
  selectDefaultRunners();
  expect(run_championship_rank_data.upRunRoles).toHaveLength(4);
}, 60_000);

it("shows the final rank when a round ends while the window is open", async () => {
  const race = await game.openWindow<ProgressChampionRankWindow>("progress_champion_rank_window");
  await game.waitUntil(() => race.table.itemInitCompleted);
  const before = race.ownRow.scoreLabel.text;
  player.record.MaxProgress = 220601015;
  services.service.settleOnlinePlayers();
  const { leftTime = 0 } = ServerChallengeData.getActTimeData()?.getTimeCmpInfo() ?? {};
  device.shiftWallClock(leftTime * 1000);
  await game.play(2);
  expect(race.ownRow.glow.active).toBe(true);
  expect(race.ownRow.scoreLabel.text).not.toBe(before);
});
