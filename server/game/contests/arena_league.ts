import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { seconds, secondsAt } from "../days";
import { diceOf } from "../inhabitants/dice";
import { peopleOf } from "../inhabitants/people";
import type { Players } from "../players";
import { tables } from "../tables";
import { byScore, type Placed, type Ranked } from "./rankings";

/*
 * The groups of the arena. A group is a stretch of the row in which the world's inhabitants stand, and as these keep
 * their places while they grow, its members are the same ones from Monday to Sunday; real players of the same group
 * stand among them. Nothing of the inhabitants' season is stored but what players did to them: their scores are
 * reckoned from the time.
 */

/** A player's season. */
export interface ArenaSeason extends Placed {
  /** The date of its Monday as YYMMDD. */
  season: number;
  level: number;
  group: number;
  score: number;
  /** When the score changed last, in seconds. */
  scoredAt: number;
  /** What he won from each inhabitant of his group, or lost to him. */
  taken: Record<number, number>;
}

/** The last league is one for all. */
export const CROWN_LEAGUE = 6;
const CROWN_SIZE = 200;
/** Neighbouring groups share most of their inhabitants. */
const GROUPS_A_LENGTH = 5;
/** So many stand between the members of the weakest group; of those, this share is weaker than the middle. */
const [MOST_LEFT_OUT, WEAKER] = [150, 0.1];

/** Seconds in which the inhabitants meet each other once. */
const ROUND = 4 * TIME_ONE_HOUR_SEC;
const ROUNDS_A_DAY = TIME_ONE_DAY_SEC / ROUND;
/** Points that a day brings or costs at most: by strength, and by luck. */
const STRENGTH = 40;
const LUCK = 25;

export function arenaSettings() {
  const row = tables.ArenaCommonData.getOne(1);
  if (!row) throw new Error("The arena has no settings.");
  return row;
}

export function leagueRow(level: number) {
  const row = tables.ArenaGroupData.getOne(level);
  if (!row) throw new Error(`There is no league ${level}.`);
  return row;
}

/** When an hour of a season's Monday was, in seconds. */
export function mondayAt(season: number, hour: number) {
  const [year, month, day] = String(season).padStart(6, "0").match(/../g) ?? [];
  return secondsAt(`20${year}-${month}-${day} ${String(hour).padStart(2, "0")}:00:00`);
}

/** The group whose middle is about as strong as the league wants it for somebody of this power. */
export function groupFor(players: Players, level: number, power: number) {
  if (level === CROWN_LEAGUE) return 1;
  const { RobotFpRate, playerNum } = leagueRow(level);
  const weaker = peopleOf(players)
    .weakestFirst()
    .filter((person) => person.power < power * RobotFpRate).length;
  return 1 + Math.round((weaker / playerNum) * GROUPS_A_LENGTH);
}

/**
 * The weaker people are, the more they grow in a week. So that nobody leaves his group behind before it ends, groups
 * reach farther down there, and above all up, and leave others out.
 */
function inhabitantsIn(players: Players, level: number, group: number) {
  const row = peopleOf(players).weakestFirst();
  if (level === CROWN_LEAGUE) return row.slice(-CROWN_SIZE);
  const { playerNum } = leagueRow(level);
  const middle = Math.min(row.length, ((group - 1) / GROUPS_A_LENGTH) * playerNum);
  const others = MOST_LEFT_OUT * (1 - middle / row.length);
  const length = playerNum + others;
  const first = Math.max(0, Math.min(row.length - length, middle - playerNum / 2 - others * WEAKER));
  return Array.from(
    { length: playerNum },
    (_, place) => row[Math.floor(first + (place * length) / playerNum)],
  );
}

type Group = Pick<ArenaSeason, "season" | "level" | "group">;

/** Everybody in a group as they stand at a time, the best first. */
export function standings(players: Players, group: Group, at = seconds()): Ranked[] {
  const seasons = peopleOf(players)
    .listed<ArenaSeason>(listOf(group))
    .map(({ person, about }) => ({ person, ...about }));
  const inhabitants = inhabitantsIn(players, group.level, group.group).map((person, place, all): Ranked => {
    const lost = seasons.reduce((sum, { taken }) => sum + (taken[person.id] ?? 0), 0);
    const { score, scoredAt } = seasonOf(person.id, place / all.length, group.season, at);
    return { person, score: Math.max(0, score - lost), scoredAt };
  });
  return [...seasons, ...inhabitants].sort(byScore);
}

/** The players of a group. */
export const listOf = ({ season, level, group }: Group) => `arena ${season} ${level} ${group}`;

/** What an inhabitant has made of the season without the players. `strength` is from 0 to 1. */
function seasonOf(id: number, strength: number, season: number, at: number) {
  const begin = mondayAt(season, arenaSettings().openTime[0]);
  const rounds = Math.max(0, Math.min(7 * ROUNDS_A_DAY, Math.floor((at - begin) / ROUND)));
  let score = arenaSettings().defaultScore;
  for (let day = 0; day * ROUNDS_A_DAY < rounds; day++) {
    const share = Math.min(1, rounds / ROUNDS_A_DAY - day);
    const luck = diceOf("arena", season, day, id)();
    score += share * ((2 * strength - 1) * STRENGTH + (2 * luck - 1) * LUCK);
  }
  return { score: Math.round(score), scoredAt: begin + rounds * ROUND };
}

/** A ranking as the client reads it. */
export function rankImage(members: readonly Ranked[]) {
  const lines = members.map(({ person, score, scoredAt }) => {
    const { account, picture, server, gloopPicture, frame } = person.face;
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
  return Object.fromEntries(lines);
}
