import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import {
  GUILD_ICON_COUNT,
  GuildJoinType,
  GuildPosition,
  GuildSetting,
} from "#scripts/game_data/rules/guild_rules";
import { midnightBefore, seconds } from "../days";
import { isInhabitant, nearestFirst, playerDirectory } from "../inhabitants/player_directory";
import { seededRandom, shuffleWith } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { setting } from "../tables";
import { changeBoss, damageOf, hitBoss } from "./guild_boss";
import { addMember, answerApplication, apply, meetsCondition, removeApplicant } from "./guild_members";
import { signIn, signInTime, WAKE_UP_HOUR } from "./guild_sign_ins";
import {
  createGuild,
  editGuild,
  findGuild,
  type Guild,
  isFull,
  memberIds,
  presidentOf,
  storedGuilds,
} from "./guild_store";

/*
 * Events in a guild that aren't caused by players: its inhabitants sign in, fight the boss and answer
 * applications, others join a guild that a player leads, and days begin. They are simulated when the guild is
 * needed.
 */

/** Maximum number of an inhabitant's fights per day. */
const MAX_FIGHTS = 3;
/** Seconds until an application is answered. */
const ANSWER_SECONDS = 60;
/** Number of inhabitants who join a new guild. */
const VISITOR_COUNT = 9;
/**
 * Seconds until the first inhabitant joins a new guild. Each of the others takes three times as long as the
 * one before.
 */
const FIRST_VISIT_SECONDS = 180;
/** Number of inhabitants who found a guild together. */
const FOUNDER_COUNT = 5;
/** Maximum number of missed seconds that are simulated. */
const MAX_CATCH_UP_SECONDS = 7 * TIME_ONE_DAY_SEC;

interface Event {
  at: number;
  happen(guild: Guild, at: number): void;
}

/** Runs all events in a guild that were due since the last call. */
export function advanceGuild(players: Players, id: number) {
  const known = findGuild(players, id);
  if (!known) return;
  const now = seconds();
  const due = eventsUntil(players, known, now).filter(({ at }) => at > known.lived && at <= now);
  if (due.length === 0) return;
  const guild = editGuild(players, id) as Guild;
  for (const event of due.sort((a, b) => a.at - b.at)) event.happen(guild, event.at);
  guild.lived = now;
}

function eventsUntil(players: Players, guild: Readonly<Guild>, now: number): Event[] {
  const events = isInhabitant(presidentOf(guild)) ? answers(players, guild) : visits(players, guild);
  events.push(...expiries(players, guild));
  const residents = memberIds(guild).filter(isInhabitant);
  for (
    let day = midnightBefore(Math.max(guild.lived, now - MAX_CATCH_UP_SECONDS));
    day <= now;
    day += TIME_ONE_DAY_SEC
  ) {
    const reset = day + TIME_ONE_HOUR_SEC * setting(3);
    events.push({ at: reset, happen: (open) => changeBoss(players, open) });
    for (const id of residents) events.push(...dayOfInhabitant(players, id, day));
  }
  return events;
}

/** Returns what an inhabitant does on a day. */
function dayOfInhabitant(players: Players, id: number, day: number): Event[] {
  const dice = seededRandom("guild day", id, day);
  const anyTime = () => Math.round(day + TIME_ONE_HOUR_SEC * (WAKE_UP_HOUR + (24 - WAKE_UP_HOUR) * dice()));
  const events: Event[] = [];
  const sign = signInTime(id, day);
  if (sign) events.push({ at: sign, happen: (guild) => signIn(guild, sign) });
  for (let fights = Math.floor(dice() * (MAX_FIGHTS + 1)); fights > 0; fights--) {
    const at = anyTime();
    events.push({ at, happen: (guild) => fight(players, guild, id, at) });
  }
  return events;
}

function fight(players: Players, guild: Guild, id: number, at: number) {
  const person = playerDirectory(players).get(id);
  if (person && guild.members[id]) hitBoss(players, guild, id, damageOf(person, at), at);
}

function answers(players: Players, { applicants }: Readonly<Guild>): Event[] {
  return Object.entries(applicants).map(([id, since]) => ({
    at: since + ANSWER_SECONDS,
    happen(guild, at) {
      const record = players.get(Number(id))?.record;
      answerApplication(
        players,
        guild,
        Number(id),
        record !== undefined && meetsCondition(record, guild),
        at,
      );
    },
  }));
}

function expiries(players: Players, { applicants }: Readonly<Guild>): Event[] {
  const time = TIME_ONE_HOUR_SEC * setting(GuildSetting.ApplicationsLast);
  return Object.entries(applicants).map(([id, since]) => ({
    at: since + time,
    happen: (guild) => removeApplicant(players, guild, Number(id)),
  }));
}

function visits(players: Players, { created }: Readonly<Guild>): Event[] {
  return Array.from({ length: VISITOR_COUNT }, (_, visit) => ({
    at: created + FIRST_VISIT_SECONDS * 3 ** visit,
    happen: (guild, at) => recruitInhabitant(players, guild, at),
  }));
}

/** Adds an inhabitant without a guild who is about as strong as the founder, or makes them apply. */
function recruitInhabitant(players: Players, guild: Guild, at: number) {
  const power = playerDirectory(players).find(guild.founder)?.power ?? 0;
  const near = withoutGuild(players, power).slice(0, 20);
  const [visitor] = shuffleWith(seededRandom("guild visitor", guild.id, guild.news.length), near);
  if (!visitor || isFull(guild)) return;
  if (guild.joinType === GuildJoinType.Free) addMember(players, guild, visitor.id, GuildPosition.Member, at);
  else apply(players, guild, visitor.id);
}

/** Returns inhabitants without a guild or an application, the nearest in strength first. */
function withoutGuild(players: Players, power: number) {
  const taken = new Set(
    storedGuilds(players).flatMap(({ members, applicants }) =>
      [members, applicants].flatMap((list) => Object.keys(list).map(Number)),
    ),
  );
  const free = playerDirectory(players)
    .inhabitants()
    .filter(({ id, guildId }) => !guildId && !taken.has(id));
  return nearestFirst(free, power);
}

/**
 * Makes some inhabitants of about this strength found a guild that all players can join immediately. Returns
 * undefined if all inhabitants have a guild.
 */
export function createInhabitantsGuild(players: Players, power: number): Guild | undefined {
  const [leader, ...friends] = withoutGuild(players, power).slice(0, FOUNDER_COUNT);
  if (!leader) return undefined;
  const icon = 1 + (leader.id % GUILD_ICON_COUNT);
  const joining = { joinType: GuildJoinType.Free, joinCondition: 1 };
  const guild = createGuild(players, { icon, ...joining, founder: leader.id });
  addMember(players, guild, leader.id, GuildPosition.President);
  for (const { id } of friends) addMember(players, guild, id);
  return guild;
}
