import { TIME_ONE_DAY_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { findCurrentEntry } from "#scripts/game_data/rules/calendars";
import { CLAIMED } from "#scripts/game_data/rules/claims";
import { isSameRun } from "#scripts/game_data/rules/event_times";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { getProgressRounds, type ProgressRound } from "#scripts/game_data/rules/progress_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { isInRankRange } from "#scripts/game_data/tables/rank_ranges";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { getFormerRivalProgress } from "#server/older_versions/race_rivals";
import { give, requireGloop } from "../bag";
import { getNowInSeconds } from "../days";
import { getPlayerEventTimes, isAheadOfClock } from "../events/event_times";
import type { Handlers } from "../handler";
import { getPlayerDirectory } from "../inhabitants/player_directory";
import { sendMail } from "../mail";
import type { Player } from "../player";
import type { ListEntry } from "../players";
import { Code, RequestError } from "../request_error";
import { getSetting, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { RANKED_INHABITANT_COUNT } from "./main_line_ranking";
import {
  compareScores,
  encodeCompetitors,
  type FinalRank,
  fixRanks,
  getRank,
  getRankedPlayers,
  type Ranked,
} from "./rankings";

/** A player's round of the New Server Race. The player competes within a group of players and inhabitants. */
export interface PlayerRound extends FinalRank {
  /** `ActGroup` of the round in `ProgressChampionConfigData`. The group of competitors is `field`. */
  group: number;
  round: number;
  /** Start of the round, in seconds. */
  start: number;
  division: number;
  /** ID of the group of competitors, which is the ID of the player for whom the group was opened. */
  field: number;
  /**
   * IDs of the inhabitants among the competitors. They were about as strong as the group's first player when
   * the group was opened.
   */
  rivals: number[];
  /** Number of main line stages that the group's first player had passed when the group was opened. */
  begun: number;
  /** When the group was opened, in seconds. */
  from: number;
  /**
   * Number of days for which the inhabitants in the group had played when it was opened. Missing in groups
   * that an older version of the server has opened.
   */
  age?: number;
  /** The farthest stage that the player has reached in this round. */
  stage: number;
  /** When the player reached that stage, in seconds. */
  at: number;
}

declare module "../player" {
  interface ServerState {
    progress?: PlayerRound;
  }
}

const UNLOCK_KEY = "progressChampion";
/** Row of `GlobalConfigData` that says whether the event takes place. */
const ENABLED_ROW = 8000003;
/**
 * Number of main line stages that a keen player who never pays has passed after this many days. See
 * `docs/growth.md`, which counts levels of five stages. A test compares both.
 */
export const keenProgress = [
  [0, 100],
  [0.5, 575],
  [2.5, 1230],
  [6.5, 2320],
  [13.5, 3105],
  [29.5, 3300],
  [59.5, 3585],
  [89.5, 3820],
  [119.5, 4020],
  [330, 5000],
] as const;
/**
 * Lowest and highest pace at which a group's first player can start, as a share of a keen player's. Players
 * further behind or ahead get rivals who have played for a shorter or longer time than they have. Otherwise,
 * nobody would be near them.
 */
const START_PACES = { min: 0.6, max: 1.25 };
/**
 * Players share a group if a group of their own would have rivals who have played for about as long. This is
 * the maximum difference, as a share of that time and one more day.
 */
const MAX_AGE_DIFFERENCE = 0.1;

const rounds = Object.values(tables.ProgressChampionConfigData.getAll()).sort((a, b) => a.ID - b.ID);
const divisions = tables.ProgressChampionSegmentConfigData;
const firstDivision = Math.min(...Object.keys(divisions.getAll()).map(Number));
const prizes = Object.values(tables.ProgressChampionRewardsConfigData.getAll()).sort((a, b) => a.ID - b.ID);
const mainLineStageIds = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType).map(({ ID }) => ID);

type RoundRow = TableRow<"ProgressChampionConfigData">;

const getRounds = (record: GamePlayer) =>
  getProgressRounds(rounds, (row) => getPlayerEventTimes(record, row));

const getRoundRow = ({ group, round }: PlayerRound) =>
  rounds.find(({ ActGroup, ActRound }) => ActGroup === group && ActRound === round) as RoundRow;

/** Returns the end of the player's round, and the end of the time for claiming its reward. */
function getEndTimes(round: PlayerRound) {
  const { RunTime, RestTime } = getRoundRow(round);
  const stop = round.start + RunTime * TIME_ONE_MIN_SEC;
  return { stop, end: stop + RestTime * TIME_ONE_MIN_SEC };
}

export function settle(player: Player) {
  const { record, serverState } = player;
  if (!getSetting(ENABLED_ROW) || !isUnlocked(record, UNLOCK_KEY)) return;
  const next = findCurrentEntry(getRounds(record), getNowInSeconds());
  const isOn = next && getNowInSeconds() < next.start + next.row.RunTime * TIME_ONE_MIN_SEC;
  const last = serverState.progress?.start ?? 0;
  if (isOn && !isSameRun(last, next.start) && !isAheadOfClock(last)) {
    if (serverState.progress) endRound(player, serverState.progress);
    beginRound(player, next);
  }
  const now = serverState.progress;
  if (!now || now.stage === record.MaxProgress || getNowInSeconds() > getEndTimes(now).stop) return;
  Object.assign(now, { stage: record.MaxProgress, at: getNowInSeconds() });
}

function beginRound(player: Player, { row, start }: ProgressRound) {
  const { record, serverState } = player;
  const division = getNextDivision(serverState.progress);
  const startStage = mainLineStageIds.indexOf(record.MaxProgress);
  const race = { group: row.ActGroup, round: row.ActRound, start, division };
  const age = getFittingAge(record, startStage);
  const field = findField(player, race, age) ?? openField(player, race, startStage, age);
  serverState.progress = { ...race, ...field, stage: record.MaxProgress, at: getNowInSeconds() };
  Object.assign(record.ProgressChampionMgr, {
    EventId: row.ActGroup,
    Version: row.ActRound,
    SegmentId: division,
    RewardStatus: 0,
  });
}

type Race = Pick<PlayerRound, "group" | "round" | "start" | "division">;
type Field = Pick<PlayerRound, "field" | "rivals" | "begun" | "from" | "age">;

/**
 * Returns the name of the list with the players in a round and division. Their `score` in it is the ID of
 * their group of competitors.
 */
const getRaceListName = ({ start, division }: Race) => `progress ${start} ${division}`;
/** Returns the name of the list with the players in one group of competitors. */
const getFieldListName = (race: Race, field: number) => `${getRaceListName(race)} ${field}`;

export function entries({ serverState: { progress } }: Player): ListEntry[] {
  if (!progress) return [];
  const { field, stage, at } = progress;
  return [
    { list: getRaceListName(progress), score: field },
    { list: getFieldListName(progress, field), score: stage, tie: -at, about: progress },
  ];
}

/** Returns a group of competitors with a free place and fitting rivals, or undefined if there is none. */
function findField({ players }: Player, race: Race, age: number): Field | undefined {
  const { playerNum = 0, RobotNum = 0 } = divisions.getOne(race.division) ?? {};
  for (const field of new Set(players.getEntries(getRaceListName(race)).map(({ score }) => score))) {
    const members = players.getEntries<PlayerRound>(getFieldListName(race, field));
    const [{ about: round }] = members;
    const ageDifference = Math.abs(getRivalAge(round, getNowInSeconds()) - age);
    if (ageDifference <= MAX_AGE_DIFFERENCE * (1 + age) && members.length < playerNum - RobotNum)
      return { field, rivals: round.rivals, begun: round.begun, from: round.from, age: round.age };
  }
  return undefined;
}

function openField(player: Player, { start, division }: Race, begun: number, age: number): Field {
  const { id, record, players } = player;
  const count = divisions.getField(division, "RobotNum") ?? 0;
  const people = getPlayerDirectory(players);
  // Leave out the strongest inhabitants. Rivals advance at the race's own pace, but the main line's ranking
  // shows how far the strongest have really come.
  const maxPower = people.getInhabitantsWeakestFirst().at(-RANKED_INHABITANT_COUNT - count)?.power ?? 0;
  const power = Math.min(getFightingPower(record), maxPower);
  const rivals = people.selectInhabitantsNear(power, count, `progress ${start} ${id}`);
  return { field: id, rivals: rivals.map((rival) => rival.id), begun, from: getNowInSeconds(), age };
}

/** Returns for how many days fitting rivals have played: as long as the player, if that brings them close. */
function getFittingAge({ timeManger }: GamePlayer, startStage: number) {
  const daysPlayed = (getNowInSeconds() - timeManger.CreateTime) / TIME_ONE_DAY_SEC;
  const keenDays = getKeenDays(startStage);
  return Math.max(keenDays / START_PACES.max, Math.min(keenDays / START_PACES.min, daysPlayed));
}

/** Returns the next division: the top ranks of a round are promoted, the bottom ranks are relegated. */
function getNextDivision(last: PlayerRound | undefined) {
  const row = last && divisions.getOne(last.division);
  if (!row) return firstDivision;
  const { place = 0 } = last;
  const isInRange = ([from = 1, to = 0]: readonly number[]) => from <= place && place <= to;
  const [below, above] = row.Dans;
  if (isInRange(row.UpLevel)) return above;
  return isInRange(row.DownLevel) ? below : row.ID;
}

function endRound(player: Player, round: PlayerRound) {
  const { record } = player;
  fixRanks(player, getFieldListName(round, round.field), round, () => getStandings(player, round));
  if (record.ProgressChampionMgr.RewardStatus === CLAIMED) return;
  record.ProgressChampionMgr.RewardStatus = CLAIMED;
  sendMail(player, getRoundRow(round).MailID, getPrize(player, round));
}

function getPrize(player: Player, round: PlayerRound) {
  const rank = round.place ?? getRank(getStandings(player, round), player.id);
  const row = prizes.find(({ DanId, Ranking }) => DanId === round.division && isInRankRange(Ranking, rank));
  return row ? parseItems(row.Items) : [];
}

/** Returns all competitors in the player's group, the farthest first. */
function getStandings({ players }: Player, round: PlayerRound): Ranked[] {
  const people = getPlayerDirectory(players);
  const time = Math.min(getNowInSeconds(), getEndTimes(round).stop);
  const inhabitants = people.getInhabitantsWeakestFirst();
  const rivals = round.rivals.flatMap((id) => {
    const person = people.find(id);
    const order = inhabitants.findIndex((inhabitant) => inhabitant.id === id);
    const { stageIndex, scoredAt } = getRivalProgress(round, id, order, time);
    return person ? [{ person, score: mainLineStageIds[stageIndex], scoredAt }] : [];
  });
  return [...getRankedPlayers(players, getFieldListName(round, round.field)), ...rivals].sort(compareScores);
}

/** Returns for how many days a group's rivals have played. */
const getRivalAge = ({ begun, from, age = getKeenDays(begun) }: PlayerRound, time: number) =>
  age + Math.max(0, time - from) / TIME_ONE_DAY_SEC;

/** Multiples of this, without their whole part, are spread evenly, also those of a few successive numbers. */
const GOLDEN_RATIO = (1 + Math.sqrt(5)) / 2;

/**
 * Returns how far a rival has come. Each keeps a pace of their own in all rounds, within the division's limits,
 * because nobody can fall back on the main line. `order` is the rival's place among all inhabitants by strength,
 * which never changes.
 */
function getRivalProgress(round: PlayerRound, id: number, order: number, time: number) {
  if (round.age === undefined) return getFormerRivalProgress(round, id, time);
  const row = divisions.getOne(round.division);
  if (!row) throw new Error(`ProgressChampionSegmentConfigData has no division ${round.division}.`);
  const pace = row.RobotStageBase + row.RobotStageFloat * ((order * GOLDEN_RATIO) % 1);
  const age = getRivalAge(round, time);
  const stageIndex = Math.min(mainLineStageIds.length - 1, Math.floor(interpolate(keenProgress, pace * age)));
  const daysSince = age - getKeenDays(stageIndex) / pace;
  return { stageIndex, scoredAt: Math.round(time - daysSince * TIME_ONE_DAY_SEC) };
}

/** Returns after how many days a keen player has passed this many stages. */
const getKeenDays = (stageCount: number) =>
  interpolate(
    keenProgress.map(([days, stages]) => [stages, days]),
    stageCount,
  );

/** Returns the value at `x` on a line through points that are sorted by their first number. */
function interpolate(points: readonly (readonly [x: number, y: number])[], x: number) {
  const next = points.findIndex(([end]) => x < end);
  if (next === 0) return points[0][1];
  const [[x0, y0], [x1, y1]] = next < 0 ? points.slice(-2) : [points[next - 1], points[next]];
  return y0 + ((x - x0) / (x1 - x0)) * (y1 - y0);
}

function requireRound({ serverState }: Player) {
  if (!serverState.progress) throw new RequestError(Code.Locked);
  return serverState.progress;
}

export const handlers: Handlers = {
  ProgressChampionGetRankList(player) {
    const runners = getStandings(player, requireRound(player));
    return { RankInfo: encodeCompetitors(runners, "ProgressChampionMgr") };
  },

  /** Claims the reward, which is only possible during the break after a round. */
  ProgressChampionGetRewards(player) {
    const round = requireRound(player);
    const { ProgressChampionMgr } = player.record;
    const { stop, end } = getEndTimes(round);
    if (getNowInSeconds() < stop || getNowInSeconds() > end) throw new RequestError(Code.JustEnded);
    if (ProgressChampionMgr.RewardStatus === CLAIMED) throw new RequestError(Code.AlreadyClaimed);
    ProgressChampionMgr.RewardStatus = CLAIMED;
    return { Rewards: give(player.record, getPrize(player, round)) };
  },

  ProgressChampionSetBlopId({ record }, { BlopId }) {
    record.ProgressChampionMgr.BlopId = requireGloop(record, BlopId).ID;
  },
};
