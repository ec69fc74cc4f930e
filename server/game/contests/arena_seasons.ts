import { clock } from "#engine/clock";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import {
  findRewardRow,
  getArenaMoment,
  getArenaStatus,
  hasGroup,
} from "#scripts/game_data/rules/arena_rules";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { parseItems } from "#scripts/game_data/tables/items";
import { getNowInSeconds, getTimeZone } from "../days";
import { sendMail } from "../mail";
import type { Player } from "../player";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import {
  type ArenaSeason,
  CROWN_LEAGUE,
  findSuitableGroup,
  getArenaSettings,
  getLeagueRow,
  getListName,
  getMondayTime,
  getStandings,
} from "./arena_league";
import { fixRanks, getRank } from "./rankings";

/** The arena's data about a player that isn't in the record. */
export interface ArenaState {
  now: ArenaSeason;
  /** The player's last season, because others may still open its ranking. */
  past?: ArenaSeason;
  /** Number of the season's days whose rewards were paid, or that had ended when the player joined. */
  paidDays: number;
  /** Time up to which the attacks on the player were fought, in seconds. */
  visitedAt: number;
  /**
   * Strength of the opponents against which the player wins half of the fights, as a multiple of the player's
   * own.
   */
  match?: number;
}

declare module "../player" {
  interface ServerState {
    arena?: ArenaState;
  }
}

/** Default for `match`. Striking first makes up for opponents who are this many times as strong. */
export const FIRST_BLOW_ADVANTAGE = 2.5;

/** Mail IDs by kind of reward. */
const MAIL_IDS = { weeklyRewards: 2, dailyRewards: 9, kingRewards: 10 } as const;
/** Hour of the daily reset, at which each day of a season ends. The last day ends on the next Monday. */
const RESET_HOUR = 4;
const DAY_COUNT = 7;

export const getCurrentArenaMoment = () => getArenaMoment(clock.now(), getTimeZone());

/**
 * Returns the player's current season. If they have none yet, adds them to a group, or throws if the arena is
 * locked or closed.
 */
export function enterSeason(player: Player): ArenaSeason {
  const { record, serverState, players } = player;
  const now = getCurrentArenaMoment();
  if (serverState.arena && hasGroup(record.ArenaInfo, now)) return serverState.arena.now;
  // Close the last season first, because it may have ended just now.
  closeArenaDays(player);
  if (!isUnlocked(record, "BattleArena")) throw new RequestError(Code.Locked);
  // Refuse without a message, because clients that are open while a season ends request this by themselves.
  if (getArenaStatus(getArenaSettings(), record.ArenaInfo, now) !== "open")
    throw new RequestError(Code.EventOver);
  const level = record.ArenaInfo.CurrLevel || 1;
  const match = serverState.arena?.match ?? FIRST_BLOW_ADVANTAGE;
  const group = findSuitableGroup(players, level, (match / FIRST_BLOW_ADVANTAGE) * getFightingPower(record));
  const score = getArenaSettings().defaultScore;
  const { season } = now;
  Object.assign(record.ArenaInfo, {
    CurrSeason: season,
    CurrLevel: level,
    CurrGroupId: group,
    CurrScore: score,
  });
  serverState.arena = {
    ...serverState.arena,
    now: { season, level, group, score, scoredAt: getNowInSeconds(), taken: {} },
    paidDays: countDaysSince(season),
    visitedAt: getNowInSeconds(),
  };
  return serverState.arena.now;
}

/** Pays the rewards of the days that have ended, and ends the season if it is over. */
export function closeArenaDays(player: Player) {
  const { serverState, record } = player;
  if (!serverState.arena || record.ArenaInfo.CurrGroupId === 0) return;
  const isOver = serverState.arena.now.season !== getCurrentArenaMoment().season;
  payDailyRewards(
    player,
    serverState.arena,
    isOver ? DAY_COUNT : countDaysSince(serverState.arena.now.season),
  );
  if (isOver) endSeason(player, serverState.arena);
}

const countDaysSince = (season: number) =>
  Math.max(
    0,
    Math.min(
      DAY_COUNT,
      Math.floor((getNowInSeconds() - getMondayTime(season, RESET_HOUR)) / TIME_ONE_DAY_SEC),
    ),
  );

/** Mails the rewards of all days that are over. A player who was away gets a single mail. */
function payDailyRewards(player: Player, arena: ArenaState, days: number) {
  const rewards: string[] = [];
  for (; arena.paidDays < days; arena.paidDays++) {
    const end = getMondayTime(arena.now.season, RESET_HOUR) + (arena.paidDays + 1) * TIME_ONE_DAY_SEC;
    rewards.push(...(findRewards(player, arena.now, end)?.dailyRewards ?? []));
  }
  if (rewards.length > 0) sendMail(player, MAIL_IDS.dailyRewards, parseItems(rewards));
}

function endSeason(player: Player, arena: ArenaState) {
  const { now: season } = arena;
  const end = getMondayTime(season.season, 0) + DAY_COUNT * TIME_ONE_DAY_SEC;
  fixRanks(player, getListName(season), season, () => getStandings(player.players, season, end));
  const rewards = findRewards(player, season, end);
  for (const kind of ["weeklyRewards", "kingRewards"] as const) {
    const items = parseItems(rewards?.[kind] ?? []);
    if (items.length > 0) sendMail(player, MAIL_IDS[kind], items);
  }
  const { ArenaInfo } = player.record;
  ArenaInfo.CurrLevel = getNextLevel(player, season, end);
  ArenaInfo.CurrGroupId = 0;
  for (const map of [ArenaInfo.CurrChallengeList, ArenaInfo.BattleRecord]) map.clear();
  arena.past = season;
}

/** Returns the player's 1-based rank in a season: the final one if the season is over. */
const getSeasonRank = ({ id, players }: Player, season: ArenaSeason, time?: number) =>
  season.place ?? getRank(getStandings(players, season, time), id);

function findRewards(player: Player, season: ArenaSeason, time: number) {
  const rows = tables.ArenaRewardData.getArray().filter(({ rankLevel }) => rankLevel === season.level);
  return findRewardRow(rows, getSeasonRank(player, season, time));
}

function getNextLevel(player: Player, season: ArenaSeason, time: number) {
  const { upNum, downNum } = getLeagueRow(season.level);
  const rank = getSeasonRank(player, season, time);
  if (season.level === CROWN_LEAGUE) return season.level;
  if (rank <= upNum) return season.level + 1;
  const isRelegated = rank > getStandings(player.players, season, time).length - downNum;
  return Math.max(1, season.level - Number(isRelegated));
}
