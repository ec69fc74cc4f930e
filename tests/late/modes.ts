import pvp_data from "#scripts/arena/pvp_data";
import { RACE_VIEW, startRace } from "#scripts/championship/race";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import type { DungeonWindow } from "#scripts/dungeon/dungeon_detail_window";
import { FightManager } from "#scripts/fight/fight_manager";
import { unlockKeyByDungeonId } from "#scripts/game_data/rules/dungeon_rules";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { closeAllWindows, openNamedWindow } from "#scripts/global/windows/open_window";
import type { GuildBossMainWindow } from "#scripts/guild/guild_boss_main_window";
import type { MountDetailWindow } from "#scripts/mounts/mount_detail_window";
import { AppConst } from "#scripts/protocol/app_const";
import { sendRequest } from "#scripts/protocol/send_request";
import type { WorldbossDetailWindow } from "#scripts/world_boss/worldboss_detail_window";
import { countItem, getOrCreateStack } from "#server/game/bag";
import { runLeague } from "#server/game/contests/run_championship_league";
import { getTicketId } from "#server/game/fights/dungeons";
import { findGuild } from "#server/game/guild/guild_store";
import { getPlayerDirectory, toPerson } from "#server/game/inhabitants/player_directory";
import { dungeons } from "#server/game/tables";
import { assignLiege, getLiegeId, getVassals } from "#server/game/territory/territory_bonds";
import { isUnlocked } from "#server/game/unlocks";
import { clock } from "../client_core/scripted_connections";
import { GUILD_BOSS_TICKET_ID } from "../support/items";
import { findNodeAt } from "../support/screen_contents";
import type { LateGame } from "./late_game";

/** Result of one kind of fight, played from its button to its last window. */
export interface ModeResult {
  seconds: number;
  /** Messages about what went wrong. */
  faults: string[];
  /** A summary for the log. */
  seen: string;
}

// biome-ignore lint/suspicious/noExplicitAny: windows of a dozen features, each looked at once
type AnyScreen = any;

const { DungeonTypeLampId, DungeonMountId, WestJourneyId, MainFieldType } = AppConst;
const ARENA_TICKET_ID = 11021005;
/** Maximum duration of a fight. */
const TIMEOUT_SECONDS = 400;
/** Duration of the test on the main line. */
const MAIN_LINE_SECONDS = 600;
/** The daily quest that counts kills. */
const KILL_QUEST_ID = 51001002;

/** Returns the component of a window or a screen, or undefined unless it is shown. */
function findVisibleScreen(name: string): AnyScreen {
  const [found] = [...ViewFactory.findView(name), ...GameViewFactory.findView(name)];
  const screen = found?.getMainComp() as AnyScreen;
  return screen?.isShow ? screen : undefined;
}

const isOnMainLine = () => FightManager.getCurrentType() === MainFieldType;

/** Waits until `isOver` returns a truthy value or `maxSeconds` runs out. Returns the duration in seconds. */
async function waitFor({ game }: LateGame, isOver: () => unknown, maxSeconds = TIMEOUT_SECONDS) {
  let seconds = 0;
  for (; seconds < maxSeconds && !isOver(); seconds++) await game.play(1);
  return seconds;
}

async function setTickets({ services, player, game }: LateGame, item: number, count = 3) {
  getOrCreateStack(player.record, item).Count = count;
  services.service.deliver();
  await game.play(0.5);
}

const getFailedChecks = (faults: Record<string, boolean>) =>
  Object.keys(faults).filter((name) => faults[name]);

/**
 * Watches the main line for ten minutes, and counts the kills. At this rate, half an hour a day must complete
 * the daily quest.
 */
async function playMainLine(lateGame: LateGame): Promise<ModeResult> {
  const { game, player } = lateGame;
  const quest = player.record.GameSimpleTaskManager.get(KILL_QUEST_ID);
  const lostBefore = lateGame.countLostConnections();
  let stage = FightManager._curCfg?.ID;
  let stageStartSecond = 0;
  let longestStageSeconds = 0;
  let kills = 0;
  for (let second = 0; second < MAIN_LINE_SECONDS; second++) {
    if (quest) quest.count = 0;
    await game.play(1);
    kills += quest?.count ?? 0;
    if (second % 60 === 0) closeAllWindows();
    if (FightManager._curCfg?.ID === stage) continue;
    longestStageSeconds = Math.max(longestStageSeconds, second - stageStartSecond);
    [stage, stageStartSecond] = [FightManager._curCfg?.ID, second];
  }
  return {
    seconds: longestStageSeconds,
    faults: getFailedChecks({
      "the stage does not advance": longestStageSeconds > 40,
      "too few kills": kills < 70,
      "loses the connection": lateGame.countLostConnections() > lostBefore,
    }),
    seen: `${kills} kills`,
  };
}

/** Fights the boss of the player's current stage. */
async function fightMainLineBoss(lateGame: LateGame): Promise<ModeResult> {
  const { record } = lateGame.player;
  const isBoss = () => FightManager._curCfg?.BossFieldID === -1;
  Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["boss_fight"]);
  await waitFor(lateGame, isBoss, 60);
  const before = record.MaxProgress;
  const hasBegun = isBoss();
  const seconds = await waitFor(lateGame, () => !isBoss(), 60);
  return {
    seconds,
    faults: getFailedChecks({ "does not start": !hasBegun, "does not end": seconds >= 60 }),
    seen: record.MaxProgress > before ? "won" : "lost",
  };
}

const createDungeonMode = (id: number) => async (lateGame: LateGame) => {
  const { game, player } = lateGame;
  const ticket = getTicketId(id);
  const { Records } = player.record.DungeonMgr;
  const level = Math.max(1, (Records.get(id) ?? 1) - 1);
  await setTickets(lateGame, ticket);
  Jump.to(JumpTarget.Dungeon);
  await game.play(2);
  const detail = await game.openWindow<DungeonWindow>("dungeon_detail_window", { id, selectedLv: level });
  await game.tapAndWait(detail.goButton);
  const seconds = await waitFor(
    lateGame,
    () => findVisibleScreen("dungeon_result_window") || findVisibleScreen("dungeon_detail_window"),
  );
  const result = findVisibleScreen("dungeon_result_window");
  const paid = 3 - countItem(player.record, ticket);
  return {
    seconds,
    faults: getFailedChecks({
      "does not end": seconds >= TIMEOUT_SECONDS,
      "costs the wrong number of tickets": paid !== (result ? 1 : 0),
      "gives no rewards": Boolean(result) && Object.keys(result.showParam?.rewards ?? {}).length === 0,
    }),
    seen: `level ${level} ${result ? "won" : "lost"}`,
  };
};

async function fightLamp(lateGame: LateGame): Promise<ModeResult> {
  const { game, player } = lateGame;
  await setTickets(lateGame, getTicketId(DungeonTypeLampId));
  Jump.to(JumpTarget.Dungeon);
  await game.play(1);
  const detail = await game.openWindow<DungeonWindow>("dungeon_detail_window", { id: DungeonTypeLampId });
  await game.tapAndWait(detail.goButton);
  const seconds = await waitFor(lateGame, () => findVisibleScreen("dungeon_result_window2"));
  const result = findVisibleScreen("dungeon_result_window2");
  return {
    seconds,
    faults: getFailedChecks({
      "does not end": !result,
      "costs the wrong number of tickets": countItem(player.record, getTicketId(DungeonTypeLampId)) !== 2,
    }),
    seen: `${result?.showParam?.lv} bars`,
  };
}

async function fightWorldBoss(lateGame: LateGame): Promise<ModeResult> {
  const { game, player } = lateGame;
  await setTickets(lateGame, getTicketId(AppConst.WorldBossId));
  const detail = await game.openWindow<WorldbossDetailWindow>("worldboss_detail_window");
  await game.tapAndWait(detail.fightButton.node);
  const seconds = await waitFor(lateGame, () => findVisibleScreen("worldboss_result_window"));
  const { DmgRecord } = player.record.WorldBossMgr;
  return {
    seconds,
    faults: getFailedChecks({
      "does not end": !findVisibleScreen("worldboss_result_window"),
      "ends too early": seconds < 50,
      "is not counted": Number(DmgRecord) <= 1,
    }),
    seen: `damage ${Number(DmgRecord).toPrecision(2)}`,
  };
}

async function fightGuildBoss(lateGame: LateGame): Promise<ModeResult> {
  const { game, player, services } = lateGame;
  await setTickets(lateGame, GUILD_BOSS_TICKET_ID);
  const getGuild = () => findGuild(services.players, player.record.GuildManager.GuildId);
  const getDamage = () => getGuild()?.bosses[getGuild()?.bossId ?? 0]?.hits[player.id]?.damage ?? 0;
  if (!getGuild()) return { seconds: 0, faults: [], seen: "in no guild" };
  const before = getDamage();
  const main = await game.openWindow<GuildBossMainWindow>("guild_boss_main_window");
  await game.play(1);
  await game.tapAndWait(main.challengeButton);
  const seconds = await waitFor(lateGame, () => findVisibleScreen("guild_boss_win_window"));
  const damageDealt = getDamage() - before;
  return {
    seconds,
    faults: getFailedChecks({
      "does not end": !findVisibleScreen("guild_boss_win_window"),
      "is not counted": damageDealt <= 1,
    }),
    seen: `damage ${damageDealt.toPrecision(2)}`,
  };
}

async function fightArenaOpponent(lateGame: LateGame): Promise<ModeResult> {
  const { game, player } = lateGame;
  await setTickets(lateGame, ARENA_TICKET_ID);
  pvp_data.showWindow();
  const main: AnyScreen = await game.findWindow("arena_pvp_main_window");
  await game.play(1);
  await game.tapAndWait(main.challengeButton.node);
  const choice: AnyScreen = await game.findWindow("arena_pvp_challenge_window");
  await game.waitUntil(() => choice.list.getVisibleCellList().length > 0);
  const before = player.record.ArenaInfo.CurrScore;
  await game.tapAndWait(choice.list.getVisibleCellList()[0].node.getChildByName("btn"));
  const seconds = await waitFor(lateGame, () => findVisibleScreen("arena_pvp_result_window"));
  const result = findVisibleScreen("arena_pvp_result_window");
  const change = player.record.ArenaInfo.CurrScore - before;
  return {
    seconds,
    faults: getFailedChecks({
      "does not end": !result,
      "has a replay that is too short or too long": seconds < 8 || seconds > 60,
      "shows the wrong result": Boolean(result) && result.victory.active !== change > 0,
    }),
    seen: `${result?.victory.active ? "won" : "lost"}, ${change} points`,
  };
}

async function fightJourney(lateGame: LateGame): Promise<ModeResult> {
  const { game, player } = lateGame;
  await setTickets(lateGame, getTicketId(WestJourneyId));
  const main = await game.openWindow("tiangong_main_window");
  const floor = player.record.DungeonMgr.Records.get(WestJourneyId) ?? 1;
  if (floor > (dungeons.getField(WestJourneyId, "MaxLevel") ?? 0))
    return { seconds: 0, faults: [], seen: "every floor won" };
  game.tap(findNodeAt(main, "btm.enter:but"));
  const findVictory = () => findVisibleScreen("tiangong_fight_result_win");
  const seconds = await waitFor(
    lateGame,
    () => findVictory() || findVisibleScreen("tiangong_fight_result_lose"),
  );
  const newFloor = player.record.DungeonMgr.Records.get(WestJourneyId) ?? 1;
  return {
    seconds,
    faults: getFailedChecks({
      "does not end": seconds >= TIMEOUT_SECONDS,
      "shows the wrong result": Boolean(findVictory()) !== newFloor > floor,
    }),
    seen: `floor ${floor} ${findVictory() ? "won" : "lost"}`,
  };
}

async function fightMountTrial(lateGame: LateGame): Promise<ModeResult> {
  const { game, player } = lateGame;
  await setTickets(lateGame, getTicketId(DungeonMountId));
  const level = Math.max(1, (player.record.DungeonMgr.Records.get(DungeonMountId) ?? 1) - 1);
  const detail = { id: DungeonMountId, selectedLv: level };
  game.tap((await game.openWindow<MountDetailWindow>("mount_detail_window", detail)).goButton);
  await game.play(5);
  const seconds = await waitFor(
    lateGame,
    () => findVisibleScreen("dungeon_result_window") || findVisibleScreen("mount_detail_window"),
  );
  return {
    seconds,
    faults: getFailedChecks({ "does not end": seconds >= TIMEOUT_SECONDS }),
    seen: `level ${level} ${findVisibleScreen("dungeon_result_window") ? "won" : "lost"}`,
  };
}

async function runRace(lateGame: LateGame): Promise<ModeResult> {
  const { game, player, services } = lateGame;
  const { record } = player;
  for (let hour = 0; hour < 80 && !runLeague.getState(record).isOn; hour++)
    clock.shiftWallClock(TIME_ONE_HOUR_MSEC);
  services.service.settleOnlinePlayers();
  await game.play(2);
  closeAllWindows();
  await game.play(1);
  const before = record.ChampionMgr.Score;
  const lostBefore = lateGame.countLostConnections();
  void startRace([]);
  await game.play(2);
  if (!findVisibleScreen(RACE_VIEW)) return { seconds: 0, faults: ["does not start"], seen: "" };
  const seconds = await waitFor(lateGame, () => !findVisibleScreen(RACE_VIEW));
  const { Score } = record.ChampionMgr;
  return {
    seconds,
    faults: getFailedChecks({
      "does not end": seconds >= TIMEOUT_SECONDS,
      "loses the connection": lateGame.countLostConnections() > lostBefore,
      "is not counted": Score <= before && before === 0,
    }),
    seen: `${before} to ${Score} meters`,
  };
}

/** Fights to make a neighbor a vassal. */
async function conquerNeighbor(lateGame: LateGame): Promise<ModeResult> {
  const { game, player, services } = lateGame;
  const { players } = services;
  const [neighbor] = getPlayerDirectory(players).selectInhabitantsNear(
    getFightingPower(player.record),
    10,
    1,
  );
  const bound = [neighbor, toPerson(player), ...getVassals(players, player.id)];
  for (const person of bound) assignLiege(players, person, 0);
  const home = sendRequest("DomainQueryOther", { PlayerUid: neighbor.id });
  await game.play(0.3);
  const { Self, Master, Slaves } = (await home) as AnyScreen;
  openNamedWindow("territory_liege_window", { boxRed: false, Self, Master, Slaves });
  const liege: AnyScreen = await game.findWindow("territory_liege_window");
  await game.play(0.6);
  await game.tapAndWait(findNodeAt(liege, "self_info.btn_conquer"));
  const lineup: AnyScreen = await game.findWindow("territory_lineup_window");
  await game.play(0.5);
  await game.tapAndWait(findNodeAt(lineup, "bottom_bg.btn_fight"));
  const seconds = await waitFor(lateGame, () => findVisibleScreen("territory_fight_result_window"));
  const result = findVisibleScreen("territory_fight_result_window");
  const isLiege = getLiegeId(players, neighbor.id) === player.id;
  return {
    seconds,
    faults: getFailedChecks({
      "does not end": !result,
      "has a replay that is too short or too long": seconds < 8 || seconds > 60,
      "shows the wrong result": Boolean(result?.win.active) !== isLiege,
    }),
    seen: isLiege ? "won" : "lost",
  };
}

/** All kinds of fights that a player can start alone. */
export const modes: Record<string, (lateGame: LateGame) => Promise<ModeResult>> = {
  road: playMainLine,
  "road's boss": fightMainLineBoss,
  "boss rush": createDungeonMode(AppConst.DungeonTypeBossRushId),
  "coin cave": createDungeonMode(AppConst.DungeonTypeCoinId),
  village: createDungeonMode(AppConst.DungeonTypeRemainsId),
  lamp: fightLamp,
  "world boss": fightWorldBoss,
  "guild boss": fightGuildBoss,
  arena: fightArenaOpponent,
  race: runRace,
  journey: fightJourney,
  "mount trial": fightMountTrial,
  land: conquerNeighbor,
};

/** Unlock keys of the fights that aren't available on the first day. */
const lockByMode: Record<string, string | undefined> = {
  lamp: unlockKeyByDungeonId[DungeonTypeLampId],
  "world boss": unlockKeyByDungeonId[AppConst.WorldBossId],
  "guild boss": SystemTargetType.GUILD_BOSS,
  arena: SystemTargetType.BattleArena,
  race: SystemTargetType.CHAMPIONSHIP_ICON,
  journey: SystemTargetType.DaNaoTianGong,
  "mount trial": SystemTargetType.Mount,
  land: SystemTargetType.LandVassal,
};

/** Tries one kind of fight, and returns to the main line. */
export async function tryMode(lateGame: LateGame, mode: string): Promise<ModeResult> {
  if (lockByMode[mode] && !isUnlocked(lateGame.player.record, lockByMode[mode]))
    return { seconds: 0, faults: [], seen: "not open yet" };
  const result = await modes[mode](lateGame).catch((error: Error) => ({
    seconds: 0,
    faults: [error.message],
    seen: `${ViewFactory.getAllViews(true).map((view) => view.node.name)}`,
  }));
  closeAllWindows();
  const seconds = await waitFor(lateGame, isOnMainLine, 60);
  if (seconds >= 60) result.faults.push("the road doesn't go on");
  await lateGame.game.play(2);
  return result;
}
