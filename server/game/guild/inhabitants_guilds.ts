import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import {
  GUILD_ICON_COUNT,
  GuildJoinType,
  GuildPosition,
  GuildSetting,
} from "#scripts/game_data/rules/guild_rules";
import { getMidnightBefore, getNowInSeconds } from "../days";
import { getPlayerDirectory, isInhabitant, sortNearestFirst } from "../inhabitants/player_directory";
import { createSeededRandom, shuffleWith } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { getSetting } from "../tables";
import { hitBoss, replaceDefeatedBoss, rollDamage } from "./guild_boss";
import { addApplicant, addMember, decideApplication, meetsCondition, removeApplicant } from "./guild_members";
import { addSignIn, getSignInTime, WAKE_UP_HOUR } from "./guild_sign_ins";
import {
  createGuild,
  editGuild,
  findGuild,
  type Guild,
  getMemberIds,
  getPresidentId,
  getStoredGuilds,
  isFull,
} from "./guild_store";

/*
 * Events in a guild that aren't caused by players: its inhabitants sign in, fight the boss and answer
 * applications, others join a guild that a player leads, and days begin. They are simulated when the guild is
 * needed.
 */

/** Maximum number of an inhabitant's fights per day. */
const MAX_FIGHTS = 3;
/** Seconds until an inhabitant who leads a guild answers an application. */
const APPROVAL_SECONDS = 60;
/** Maximum number of inhabitants who join a new guild that a player leads. */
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

interface GuildEvent {
  at: number;
  apply(guild: Guild, at: number): void;
}

/** Runs all events in a guild that were due since the last call. */
export function advanceGuild(players: Players, id: number) {
  const stored = findGuild(players, id);
  if (!stored) return;
  const now = getNowInSeconds();
  const dueEvents = createEvents(players, stored, now).filter(({ at }) => at > stored.lived && at <= now);
  if (dueEvents.length === 0) return;
  const guild = editGuild(players, id) as Guild;
  for (const event of dueEvents.sort((a, b) => a.at - b.at)) event.apply(guild, event.at);
  guild.lived = now;
}

function createEvents(players: Players, guild: Readonly<Guild>, now: number): GuildEvent[] {
  const events = isInhabitant(getPresidentId(guild))
    ? createApprovalEvents(players, guild)
    : createRecruitmentEvents(players, guild);
  events.push(...createExpiryEvents(players, guild));
  const residents = getMemberIds(guild).filter(isInhabitant);
  for (
    let day = getMidnightBefore(Math.max(guild.lived, now - MAX_CATCH_UP_SECONDS));
    day <= now;
    day += TIME_ONE_DAY_SEC
  ) {
    // Row 3 of the settings is the hour at which a day begins.
    const reset = day + TIME_ONE_HOUR_SEC * getSetting(3);
    events.push({ at: reset, apply: (editedGuild) => replaceDefeatedBoss(players, editedGuild) });
    for (const id of residents) events.push(...createInhabitantEvents(players, id, day));
  }
  return events;
}

/** Returns what an inhabitant does on a day. */
function createInhabitantEvents(players: Players, id: number, day: number): GuildEvent[] {
  const random = createSeededRandom("guild day", id, day);
  const pickRandomTime = () =>
    Math.round(day + TIME_ONE_HOUR_SEC * (WAKE_UP_HOUR + (24 - WAKE_UP_HOUR) * random()));
  const events: GuildEvent[] = [];
  const signInAt = getSignInTime(id, day);
  if (signInAt) events.push({ at: signInAt, apply: (guild) => addSignIn(guild, signInAt) });
  for (let fights = Math.floor(random() * (MAX_FIGHTS + 1)); fights > 0; fights--) {
    const at = pickRandomTime();
    events.push({ at, apply: (guild) => simulateFight(players, guild, id, at) });
  }
  return events;
}

function simulateFight(players: Players, guild: Guild, id: number, at: number) {
  const person = getPlayerDirectory(players).getInhabitant(id);
  if (person && guild.members[id]) hitBoss(players, guild, id, rollDamage(person, at), at);
}

function createApprovalEvents(players: Players, { applicants }: Readonly<Guild>): GuildEvent[] {
  return Object.entries(applicants).map(([id, since]) => ({
    at: since + APPROVAL_SECONDS,
    apply(guild, at) {
      const record = players.get(Number(id))?.record;
      decideApplication(
        players,
        guild,
        Number(id),
        record !== undefined && meetsCondition(record, guild),
        at,
      );
    },
  }));
}

function createExpiryEvents(players: Players, { applicants }: Readonly<Guild>): GuildEvent[] {
  const time = TIME_ONE_HOUR_SEC * getSetting(GuildSetting.ApplicationHours);
  return Object.entries(applicants).map(([id, since]) => ({
    at: since + time,
    apply: (guild) => removeApplicant(players, guild, Number(id)),
  }));
}

function createRecruitmentEvents(players: Players, { created }: Readonly<Guild>): GuildEvent[] {
  return Array.from({ length: VISITOR_COUNT }, (_, visit) => ({
    at: created + FIRST_VISIT_SECONDS * 3 ** visit,
    apply: (guild, at) => recruitInhabitant(players, guild, at),
  }));
}

/** Adds an inhabitant without a guild who is about as strong as the founder, or makes them apply. */
function recruitInhabitant(players: Players, guild: Guild, at: number) {
  const power = getPlayerDirectory(players).find(guild.founder)?.power ?? 0;
  const candidates = getInhabitantsWithoutGuild(players, power).slice(0, 20);
  const [recruit] = shuffleWith(createSeededRandom("guild visitor", guild.id, guild.news.length), candidates);
  if (!recruit || isFull(guild)) return;
  if (guild.joinType === GuildJoinType.Free) addMember(players, guild, recruit.id, GuildPosition.Member, at);
  else addApplicant(players, guild, recruit.id);
}

/** Returns inhabitants without a guild or an application, the nearest in strength first. */
function getInhabitantsWithoutGuild(players: Players, power: number) {
  const unavailable = new Set(
    getStoredGuilds(players).flatMap(({ members, applicants }) =>
      [members, applicants].flatMap((byId) => Object.keys(byId).map(Number)),
    ),
  );
  const available = getPlayerDirectory(players)
    .getInhabitants()
    .filter(({ id, guildId }) => !guildId && !unavailable.has(id));
  return sortNearestFirst(available, power);
}

/**
 * Makes some inhabitants of about this strength found a guild that all players can join immediately. Returns
 * undefined if all inhabitants have a guild.
 */
export function createInhabitantsGuild(players: Players, power: number): Guild | undefined {
  const [leader, ...friends] = getInhabitantsWithoutGuild(players, power).slice(0, FOUNDER_COUNT);
  if (!leader) return undefined;
  const icon = 1 + (leader.id % GUILD_ICON_COUNT);
  const joining = { joinType: GuildJoinType.Free, joinCondition: 1 };
  const guild = createGuild(players, { icon, ...joining, founder: leader.id });
  addMember(players, guild, leader.id, GuildPosition.President);
  for (const { id } of friends) addMember(players, guild, id);
  return guild;
}
