import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import {
  GUILD_ICONS,
  GuildJoinType,
  GuildPosition,
  GuildSetting,
} from "#scripts/game_data/rules/guild_rules";
import { midnightBefore, seconds } from "../days";
import { diceOf, shuffleWith } from "../inhabitants/dice";
import { isInhabitant, nearestFirst, peopleOf } from "../inhabitants/people";
import type { Players } from "../players";
import { setting } from "../tables";
import {
  findGuild,
  foundGuild,
  type Guild,
  isFull,
  memberIds,
  openGuild,
  presidentOf,
  touchedGuilds,
} from "./guild_book";
import { changeBoss, damageOf, hitBoss } from "./guild_boss";
import { admit, answer, apply, meetsCondition, withdraw } from "./guild_members";
import { MORNING, signIn, signInTime } from "./guild_sign_ins";

/*
 * Events in a guild without the players: its inhabitants sign in, fight the boss and answer applications,
 * others join a guild that a player leads, and days begin. All of this is made up for when somebody looks.
 */

/** Maximum number of an inhabitant's fights per day. */
const MOST_FIGHTS = 3;
/** Seconds until an application is answered. */
const ANSWER = 60;
/** Number of inhabitants who find a new guild. */
const VISITORS = 9;
/** Seconds until the first of them comes. Each of the others takes three times as long as the one before. */
const FIRST_VISIT = 180;
/** Number of inhabitants who found a guild together. */
const FOUNDERS = 5;
/** Maximum number of seconds that are made up for. */
const LONGEST = 7 * TIME_ONE_DAY_SEC;

interface Event {
  at: number;
  happen(guild: Guild, at: number): void;
}

/** Lets everything happen that was due since the last time. */
export function catchUp(players: Players, id: number) {
  const known = findGuild(players, id);
  if (!known) return;
  const now = seconds();
  const due = eventsUntil(players, known, now).filter(({ at }) => at > known.lived && at <= now);
  if (due.length === 0) return;
  const guild = openGuild(players, id) as Guild;
  for (const event of due.sort((a, b) => a.at - b.at)) event.happen(guild, event.at);
  guild.lived = now;
}

function eventsUntil(players: Players, guild: Readonly<Guild>, now: number): Event[] {
  const events = isInhabitant(presidentOf(guild)) ? answers(players, guild) : visits(players, guild);
  events.push(...expiries(players, guild));
  const residents = memberIds(guild).filter(isInhabitant);
  for (let day = midnightBefore(Math.max(guild.lived, now - LONGEST)); day <= now; day += TIME_ONE_DAY_SEC) {
    const reset = day + TIME_ONE_HOUR_SEC * setting(3);
    events.push({ at: reset, happen: (open) => changeBoss(players, open) });
    for (const id of residents) events.push(...deeds(players, id, day));
  }
  return events;
}

/** Returns what an inhabitant does on a day. */
function deeds(players: Players, id: number, day: number): Event[] {
  const dice = diceOf("guild day", id, day);
  const anyTime = () => Math.round(day + TIME_ONE_HOUR_SEC * (MORNING + (24 - MORNING) * dice()));
  const events: Event[] = [];
  const sign = signInTime(id, day);
  if (sign) events.push({ at: sign, happen: (guild) => signIn(guild, sign) });
  for (let fights = Math.floor(dice() * (MOST_FIGHTS + 1)); fights > 0; fights--) {
    const at = anyTime();
    events.push({ at, happen: (guild) => fight(players, guild, id, at) });
  }
  return events;
}

function fight(players: Players, guild: Guild, id: number, at: number) {
  const person = peopleOf(players).get(id);
  if (person && guild.members[id]) hitBoss(players, guild, id, damageOf(person, at), at);
}

function answers(players: Players, { applicants }: Readonly<Guild>): Event[] {
  return Object.entries(applicants).map(([id, since]) => ({
    at: since + ANSWER,
    happen(guild, at) {
      const record = players.get(Number(id))?.record;
      answer(players, guild, Number(id), record !== undefined && meetsCondition(record, guild), at);
    },
  }));
}

function expiries(players: Players, { applicants }: Readonly<Guild>): Event[] {
  const time = TIME_ONE_HOUR_SEC * setting(GuildSetting.ApplicationsLast);
  return Object.entries(applicants).map(([id, since]) => ({
    at: since + time,
    happen: (guild) => withdraw(players, guild, Number(id)),
  }));
}

function visits(players: Players, { created }: Readonly<Guild>): Event[] {
  return Array.from({ length: VISITORS }, (_, visit) => ({
    at: created + FIRST_VISIT * 3 ** visit,
    happen: (guild, at) => welcome(players, guild, at),
  }));
}

/** Brings the guild an inhabitant who has none, about as strong as its founder. */
function welcome(players: Players, guild: Guild, at: number) {
  const power = peopleOf(players).find(guild.founder)?.power ?? 0;
  const near = withoutGuild(players, power).slice(0, 20);
  const [visitor] = shuffleWith(diceOf("guild visitor", guild.id, guild.news.length), near);
  if (!visitor || isFull(guild)) return;
  if (guild.joinType === GuildJoinType.Free) admit(players, guild, visitor.id, GuildPosition.Member, at);
  else apply(players, guild, visitor.id);
}

/** Returns inhabitants who are in no guild and have applied for none, the nearest in strength first. */
function withoutGuild(players: Players, power: number) {
  const taken = new Set(
    touchedGuilds(players).flatMap(({ members, applicants }) =>
      [members, applicants].flatMap((list) => Object.keys(list).map(Number)),
    ),
  );
  const free = peopleOf(players)
    .madeUp()
    .filter(({ id, guildId }) => !guildId && !taken.has(id));
  return nearestFirst(free, power);
}

/**
 * Lets some inhabitants of about this strength found a guild that accepts everybody. Returns undefined if all
 * of them have one.
 */
export function beginGuild(players: Players, power: number): Guild | undefined {
  const [leader, ...friends] = withoutGuild(players, power).slice(0, FOUNDERS);
  if (!leader) return undefined;
  const icon = 1 + (leader.id % GUILD_ICONS);
  const joining = { joinType: GuildJoinType.Free, joinCondition: 1 };
  const guild = foundGuild(players, { icon, ...joining, founder: leader.id });
  admit(players, guild, leader.id, GuildPosition.President);
  for (const { id } of friends) admit(players, guild, id);
  return guild;
}
