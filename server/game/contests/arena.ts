import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import {
  ATTACKER_CORP,
  DEFENDER_CORP,
  getRefreshCost,
  hasGroup,
  isFightingHour,
} from "#scripts/game_data/rules/arena_rules";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { pack } from "#scripts/protocol/message_pack";
import { pay } from "../bag";
import { addToDailyCounter, getDailyCounter } from "../daily_counters";
import { getNowInSeconds } from "../days";
import { type Duel, fightDuel } from "../fights/arranged_fights";
import type { Handlers } from "../handler";
import { isInhabitant, type Person } from "../inhabitants/player_directory";
import { createSeededRandom, pickRandomWith } from "../inhabitants/seeded_random";
import type { Player } from "../player";
import type { ListEntry } from "../players";
import { advanceQuests } from "../quest_progress";
import { rollInteger } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import {
  type ArenaSeason,
  CROWN_LEAGUE,
  encodeRanking,
  getArenaSettings,
  getListName,
  getMondayTime,
  getStandings,
} from "./arena_league";
import {
  type ArenaState,
  closeArenaDays,
  enterSeason,
  FIRST_BLOW_ADVANTAGE,
  getCurrentArenaMoment,
} from "./arena_seasons";
import { compareScores, getRank, type Ranked } from "./rankings";

/** ID of the daily counter for replacements of the offered opponents. */
const REFRESH_COUNTER_ID = 1000;
/** ID of the daily counter for challenges. */
const CHALLENGE_COUNTER_ID = 1001;

/** Maximum number of points that a fight can win or cost a player. */
const MAX_SCORE_CHANGE = 32;
/** The offered opponents are chosen from this many group members of similar strength. */
const RIVAL_CANDIDATE_COUNT = 16;

/** Time spans in hours of the day. The player is attacked once in each of them. */
const ATTACK_HOURS = [
  [7, 12],
  [13, 18],
  [19, 21],
] as const;
/** Maximum number of attacks that are fought after a long absence. Older ones are dropped. */
const MAX_ATTACKS = 6;

function joinSeason(player: Player) {
  const season = enterSeason(player);
  if (player.record.ArenaInfo.CurrChallengeList.keys().length === 0) offerOpponents(player, season);
  return season;
}

/** Maximum factor by which one fight changes the strength of a player's opponents. */
const MAX_CHANGE_FACTOR = 1.4;
/**
 * Reduces the effect of a victory on the opponents' strength, so that most players win more often than they
 * lose.
 */
const VICTORY_FACTOR = 0.85;

/**
 * Adjusts the strength of a player's opponents, because fighting power alone predicts a fight poorly:
 * stronger after a victory, weaker after a defeat. An expected result changes little.
 */
function adjustOpponentStrength(arena: ArenaState, powerRatio: number, isWon: boolean) {
  const { match = FIRST_BLOW_ADVANTAGE } = arena;
  const expected = 1 / (1 + (powerRatio / match) ** 2);
  arena.match = match * MAX_CHANGE_FACTOR ** (isWon ? VICTORY_FACTOR * (1 - expected) : -expected);
}

/**
 * Returns the members of the group that are closest to the strength at which the player wins half of the
 * fights.
 */
function selectMatchingOpponents({ id, record, serverState }: Player, group: readonly Ranked[]) {
  const targetPower = Math.log((serverState.arena?.match ?? FIRST_BLOW_ADVANTAGE) * getFightingPower(record));
  const getDistance = ({ person }: Ranked) => Math.abs(Math.log(person.power) - targetPower);
  return group
    .filter(({ person }) => person.id !== id)
    .sort((a, b) => getDistance(a) - getDistance(b))
    .slice(0, RIVAL_CANDIDATE_COUNT);
}

function offerOpponents(player: Player, season: ArenaSeason) {
  const { CurrChallengeList } = player.record.ArenaInfo;
  const previousIds = CurrChallengeList.keys().map(Number);
  const otherOpponents = selectMatchingOpponents(player, getStandings(player.players, season)).filter(
    ({ person }) => !previousIds.includes(person.id),
  );
  for (const id of previousIds) CurrChallengeList.remove(id);
  for (
    let missingCount = getArenaSettings().maxFightersNum;
    missingCount > 0 && otherOpponents.length > 0;
    missingCount--
  ) {
    const [{ person }] = otherOpponents.splice(rollInteger(0, otherOpponents.length - 1), 1);
    CurrChallengeList.add(person.id, 1);
  }
}

/**
 * Returns the points that the attacker wins, or loses if negative. Beating an opponent with a higher score
 * brings more, and losing to one costs less. A fight always changes the score by at least one point.
 */
function getScoreChange(ownScore: number, otherScore: number, isWon: boolean) {
  const expected = 1 / (1 + 10 ** ((otherScore - ownScore) / 400));
  return Math.round(MAX_SCORE_CHANGE * (Number(isWon) - expected)) || (isWon ? 1 : -1);
}

interface Side {
  person: Person;
  score: number;
}

/**
 * Adds a fight to both players' records, and updates their scores. No record of an inhabitant is stored, so
 * the points that they win or lose are stored with the player.
 */
function settleFight(attacker: Side, defender: Side, fight: Duel, time: number) {
  const change = getScoreChange(attacker.score, defender.score, fight.isWon);
  const sides = [
    { self: attacker, other: defender, gain: change, Corp: ATTACKER_CORP },
    { self: defender, other: attacker, gain: -change, Corp: DEFENDER_CORP },
  ];
  for (const { self, other, gain, Corp } of sides) {
    const { player } = self.person;
    const season = player?.serverState.arena?.now;
    if (!player || !season) continue;
    const { ArenaInfo } = player.record;
    season.score = Math.max(0, season.score + gain);
    season.scoredAt = time;
    ArenaInfo.CurrScore = season.score;
    if (isInhabitant(other.person.id))
      season.taken[other.person.id] = (season.taken[other.person.id] ?? 0) + gain;
    ArenaInfo.BattleRecord.getOrCreate(findFreeRecordKey(player, time), {
      TargetId: other.person.id,
      Result: Number(gain > 0),
      Score: gain,
      Corp,
      Statistics: pack(fight.Statistisc),
    });
    dropOldestFights(player);
  }
  return change;
}

/**
 * Returns an unused key for a fight record. The keys are times in seconds, and two fights may happen in the
 * same second.
 */
function findFreeRecordKey({ record }: Player, earliest: number) {
  let time = earliest;
  while (record.ArenaInfo.BattleRecord.get(time)) time++;
  return time;
}

function dropOldestFights({ record }: Player) {
  const { BattleRecord } = record.ArenaInfo;
  const times = BattleRecord.keys()
    .map(Number)
    .sort((a, b) => b - a);
  for (const time of times.slice(getArenaSettings().gameRecordNum)) BattleRecord.remove(time);
}

/**
 * Returns the ID of the requested opponent: one on offer, or with `revengeKey` (the key of a lost fight) the
 * opponent in that fight. Returns 0 if the player can't challenge them.
 */
function findTargetId({ record }: Player, opponentId: number, revengeKey: number) {
  const { CurrChallengeList, BattleRecord } = record.ArenaInfo;
  if (!revengeKey) return CurrChallengeList.get(opponentId) ? opponentId : 0;
  const lostFight = BattleRecord.get(revengeKey);
  return lostFight && lostFight.Score < 0 && !lostFight.RevengeFlag ? lostFight.TargetId : 0;
}

/** Takes a ticket. The first challenges of a day are free. */
function payForChallenge({ record }: Player) {
  const { freeFightTimes, ticket } = getArenaSettings();
  if (getDailyCounter(record, CHALLENGE_COUNTER_ID) >= freeFightTimes) pay(record, parseItems(ticket));
  addToDailyCounter(record, CHALLENGE_COUNTER_ID);
}

/**
 * Returns the times of attacks that are still to be fought, in seconds. Players are also attacked while they
 * are away.
 */
function getPendingAttackTimes({ id, serverState: { arena }, record }: Player) {
  if (!arena || !hasGroup(record.ArenaInfo, getCurrentArenaMoment())) return [];
  const now = getNowInSeconds();
  return getAttackTimes(id, arena.now.season)
    .filter((time) => arena.visitedAt < time && time <= now)
    .slice(-MAX_ATTACKS);
}

function fightNextAttack(player: Player) {
  const { arena } = player.serverState;
  const [time] = getPendingAttackTimes(player);
  if (!arena || time === undefined) return;
  arena.visitedAt = time;
  const ranking = getStandings(player.players, arena.now, time);
  const self = ranking.find(({ person }) => person.id === player.id);
  const attackers = selectMatchingOpponents(player, ranking).filter(({ person }) => isInhabitant(person.id));
  if (!self || attackers.length === 0) return;
  const attacker = pickRandomWith(createSeededRandom("visitor", player.id, time), attackers);
  const fight = fightDuel(AppConst.ArenaPVPType, attacker.person.record, player.record);
  settleFight(attacker, self, fight, time);
}

/**
 * Returns the times of all attacks on the player in a season, in seconds. They are the same for each call.
 */
function getAttackTimes(id: number, season: number) {
  const random = createSeededRandom("visits", id, season);
  const monday = getMondayTime(season, 0);
  const hours = Array.from({ length: 7 }, (_, day) =>
    ATTACK_HOURS.map(([from, to]) => 24 * day + from + (to - from) * random()),
  );
  return hours.flat().map((hour) => Math.floor(monday + TIME_ONE_HOUR_SEC * hour));
}

/** Clears the offered opponents, because everyone's strength has changed overnight. */
export const onNewDay = ({ record }: Player) => record.ArenaInfo.CurrChallengeList.clear();

/** Players whose next pending attack is fought once the server is idle. */
const playersWithPendingAttack = new WeakSet<Player>();

/**
 * Lets the next pending attack be fought once the server is idle. Pays the rewards of days that are over only
 * when no attack is pending, because attacks change the player's score.
 */
export function settle(player: Player) {
  if (getPendingAttackTimes(player).length === 0) return closeArenaDays(player);
  if (playersWithPendingAttack.has(player)) return;
  playersWithPendingAttack.add(player);
  const { isOnline, players } = player;
  players.runWhenIdle(() => {
    playersWithPendingAttack.delete(player);
    // If the player has left in the meantime, the attacks wait until they come back.
    if (player.isOnline !== isOnline) return;
    players.markActive(player);
    fightNextAttack(player);
    if (getPendingAttackTimes(player).length === 0) closeArenaDays(player);
  });
}

/**
 * Returns the lists of the player's current and last group. Members of the last one may still open its
 * ranking.
 */
export const entries = ({ serverState: { arena } }: Player): ListEntry[] =>
  [arena?.now, arena?.past].flatMap((season) => (season ? { list: getListName(season), about: season } : []));

export const handlers: Handlers = {
  ArenaRankInfo(player, { kingRank }) {
    if (requireInteger(kingRank ?? 0)) {
      const { season } = getCurrentArenaMoment();
      const { now } = player.serverState.arena ?? {};
      // If an inhabitant in this ranking is also in the player's own group, show the score from there.
      const ownRanking = now?.season === season ? getStandings(player.players, now) : [];
      const kings = getStandings(player.players, { season, level: CROWN_LEAGUE, group: 1 })
        .map((king) => ownRanking.find(({ person }) => person.id === king.person.id) ?? king)
        .sort(compareScores)
        .slice(0, getArenaSettings().kingNum);
      return { CurrRanking: 0, CurrScore: 0, RankList: encodeSnapshot(encodeRanking(kings)), kingRank: 1 };
    }
    const season = joinSeason(player);
    const ranking = getStandings(player.players, season);
    return {
      CurrRanking: getRank(ranking, player.id),
      CurrScore: season.score,
      RankList: encodeSnapshot(encodeRanking(ranking)),
      kingRank: 0,
    };
  },

  ArenaRefreshList(player) {
    const season = joinSeason(player);
    const cost = getRefreshCost(getArenaSettings(), getDailyCounter(player.record, REFRESH_COUNTER_ID));
    if (cost === undefined) throw new RequestError(Code.IllegalParameter);
    pay(player.record, [{ itemId: getArenaSettings().refreshListItemId, count: cost }]);
    addToDailyCounter(player.record, REFRESH_COUNTER_ID);
    offerOpponents(player, season);
    return { EnemyList: player.record.ArenaInfo.CurrChallengeList.keys().map(Number) };
  },

  ArenaChallenge(player, { TargetPlayerId, RevengeRecordId }) {
    const { record, players } = player;
    const season = joinSeason(player);
    if (!isFightingHour(getArenaSettings(), getCurrentArenaMoment().hour))
      throw new RequestError(Code.JustEnded);
    const revengeKey = requireInteger(RevengeRecordId ?? 0);
    const targetId = findTargetId(player, requireInteger(TargetPlayerId ?? 0), revengeKey);
    const ranking = getStandings(players, season);
    const self = ranking.find(({ person }) => person.id === player.id);
    const target = ranking.find(({ person }) => person.id === targetId);
    if (!self || !target) throw new RequestError(Code.NotServed);

    payForChallenge(player);
    const fight = fightDuel(AppConst.ArenaPVPType, record, target.person.record);
    const change = settleFight(self, target, fight, getNowInSeconds());
    if (player.serverState.arena)
      adjustOpponentStrength(
        player.serverState.arena,
        target.person.power / getFightingPower(record),
        fight.isWon,
      );
    const avengedFight = revengeKey && record.ArenaInfo.BattleRecord.get(revengeKey);
    if (avengedFight) avengedFight.RevengeFlag = 1;
    if (fight.isWon && !revengeKey) offerOpponents(player, season);
    advanceQuests(record, "arena_challenge");
    const { FightResult, FightInfo, PlayerInfo, TargetInfo, Statistisc } = fight;
    return {
      SelfScore: change,
      EnemyScore: -change,
      FightResult,
      FightInfo,
      PlayerInfo,
      TargetInfo,
      Statistisc,
      DownloadUrl: "",
      Flag: 0,
    };
  },
};
