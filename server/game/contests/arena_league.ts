import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { getNowInSeconds, parseDateSeconds } from "../days";
import { getPlayerDirectory } from "../inhabitants/player_directory";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { tables } from "../tables";
import { compareScores, type FinalRank, type Ranked } from "./rankings";

/*
 * The groups of the arena. A group is a range of the inhabitants, sorted by strength, and its real players.
 * The inhabitants keep their order while they grow, so the members stay the same from Monday to Sunday.
 * Inhabitants' scores are calculated from the time. Only the points that players have won from them are
 * stored.
 */

/** A player's group and score in one season of the arena. */
export interface ArenaSeason extends FinalRank {
  /** Date of the season's Monday as YYMMDD. */
  season: number;
  level: number;
  group: number;
  score: number;
  /** When the score last changed, in seconds. */
  scoredAt: number;
  /** Points that the player has won from each inhabitant of the group, negative if lost. */
  taken: Record<number, number>;
}

/** The last league, in which all players are in the same group. */
export const CROWN_LEAGUE = 6;
/** Number of inhabitants in the group of the last league. */
const CROWN_GROUP_SIZE = 200;
/** Number of groups that begin within the length of one group, because they overlap. */
const GROUPS_PER_LENGTH = 5;
/**
 * Number of inhabitants that the weakest group skips to cover a wider range of strengths. Stronger groups
 * skip fewer.
 */
const MAX_SKIPPED = 150;
/** Share of the skipped inhabitants that is below the group's middle. */
const WEAKER_SHARE = 0.1;

/** Length of a round in seconds. The inhabitants' scores change at the end of each round. */
const ROUND_SECONDS = 4 * TIME_ONE_HOUR_SEC;
const ROUNDS_PER_DAY = TIME_ONE_DAY_SEC / ROUND_SECONDS;
/** Maximum number of points per day that an inhabitant wins or loses by strength. */
const MAX_STRENGTH_POINTS = 40;
/** Maximum number of points per day that an inhabitant wins or loses by luck. */
const MAX_LUCK_POINTS = 25;

export function getArenaSettings() {
  const row = tables.ArenaCommonData.getOne(1);
  if (!row) throw new Error("ArenaCommonData has no row 1, which holds the arena's settings.");
  return row;
}

export function getLeagueRow(level: number) {
  const row = tables.ArenaGroupData.getOne(level);
  if (!row) throw new Error(`ArenaGroupData has no league ${level}.`);
  return row;
}

/** Returns the time of an hour on a season's Monday, in seconds. */
export function getMondayTime(season: number, hour: number) {
  const [year, month, day] = String(season).padStart(6, "0").match(/../g) ?? [];
  return parseDateSeconds(`20${year}-${month}-${day} ${String(hour).padStart(2, "0")}:00:00`);
}

/**
 * Returns the group that suits a player of this power: the power of the inhabitants in its middle is the
 * player's power times the league's factor.
 */
export function findSuitableGroup(players: Players, level: number, power: number) {
  if (level === CROWN_LEAGUE) return 1;
  const { RobotFpRate, playerNum } = getLeagueRow(level);
  const weakerCount = getPlayerDirectory(players)
    .getInhabitantsWeakestFirst()
    .filter((person) => person.power < power * RobotFpRate).length;
  return 1 + Math.round((weakerCount / playerNum) * GROUPS_PER_LENGTH);
}

/**
 * Returns the inhabitants of a group. Weak inhabitants grow the most in a week, so weak groups skip some, to
 * cover a wider range of strengths, especially upwards. Otherwise a player would outgrow the group within the
 * season.
 */
function getInhabitants(players: Players, level: number, group: number) {
  const inhabitants = getPlayerDirectory(players).getInhabitantsWeakestFirst();
  if (level === CROWN_LEAGUE) return inhabitants.slice(-CROWN_GROUP_SIZE);
  const { playerNum } = getLeagueRow(level);
  const middle = Math.min(inhabitants.length, ((group - 1) / GROUPS_PER_LENGTH) * playerNum);
  const skippedCount = MAX_SKIPPED * (1 - middle / inhabitants.length);
  const length = playerNum + skippedCount;
  const first = Math.max(
    0,
    Math.min(inhabitants.length - length, middle - playerNum / 2 - skippedCount * WEAKER_SHARE),
  );
  return Array.from(
    { length: playerNum },
    (_, index) => inhabitants[Math.floor(first + (index * length) / playerNum)],
  );
}

type Group = Pick<ArenaSeason, "season" | "level" | "group">;

/**
 * Returns all members of a group, the best first. Inhabitants have the score that they had at `time`, players
 * their current one.
 */
export function getStandings(players: Players, group: Group, time = getNowInSeconds()): Ranked[] {
  const seasons = getPlayerDirectory(players)
    .getListedPeople<ArenaSeason>(getListName(group))
    .map(({ person, about }) => ({ person, ...about }));
  const inhabitants = getInhabitants(players, group.level, group.group).map((person, index, all): Ranked => {
    const lost = seasons.reduce((sum, { taken }) => sum + (taken[person.id] ?? 0), 0);
    const { score, scoredAt } = getInhabitantScore(person.id, index / all.length, group.season, time);
    return { person, score: Math.max(0, score - lost), scoredAt };
  });
  return [...seasons, ...inhabitants].sort(compareScores);
}

/** Returns the name of the list with a group's players. */
export const getListName = ({ season, level, group }: Group) => `arena ${season} ${level} ${group}`;

/**
 * Returns an inhabitant's score without the fights against players. `strength` is from 0 (the weakest of the
 * group) to 1.
 */
function getInhabitantScore(id: number, strength: number, season: number, time: number) {
  const begin = getMondayTime(season, getArenaSettings().openTime[0]);
  const rounds = Math.max(0, Math.min(7 * ROUNDS_PER_DAY, Math.floor((time - begin) / ROUND_SECONDS)));
  let score = getArenaSettings().defaultScore;
  for (let day = 0; day * ROUNDS_PER_DAY < rounds; day++) {
    const dayShare = Math.min(1, rounds / ROUNDS_PER_DAY - day);
    const luck = createSeededRandom("arena", season, day, id)();
    score += dayShare * ((2 * strength - 1) * MAX_STRENGTH_POINTS + (2 * luck - 1) * MAX_LUCK_POINTS);
  }
  return { score: Math.round(score), scoredAt: begin + rounds * ROUND_SECONDS };
}

export function encodeRanking(members: readonly Ranked[]) {
  const entries = members.map(({ person, score, scoredAt }) => {
    const { account, picture, server, gloopPicture, frame } = person.summary;
    const entry = Object.assign(new GameEntity.CommonRankScore(), {
      Score: score,
      UpdateTs: scoredAt,
      ID: person.id,
      AccountId: account,
      Url: picture,
      Name: person.name,
      fp: Math.round(person.power),
      Param1: String(server),
      GloopImage: gloopPicture,
      UsingAvatar: frame,
    });
    return [person.id, entry.MsgWriteAll()];
  });
  return Object.fromEntries(entries);
}
