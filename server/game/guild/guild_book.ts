import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GuildJoinType, GuildPosition, growthAt } from "#scripts/game_data/rules/guild_rules";
import { midnightBefore, seconds } from "../days";
import { type InhabitantsGuild, isInhabitant, peopleOf } from "../inhabitants/people";
import type { Players } from "../players";
import { tables } from "../tables";
import { earlierSignIns } from "./guild_sign_ins";

/*
 * The guilds: those that players have founded, and those of the inhabitants. What players do in one of the latter is
 * kept as soon as one of them has to do with it; until then it is made up from the day.
 *
 *   guildOf(player.players, player.id)        // of anybody, to read
 *   openGuild(player.players, guild.id)       // to change it, here and now
 *
 * All times are in seconds.
 */

export interface Membership {
  joined: number;
  position: GuildPosition;
}

export interface BossHits {
  count: number;
  /** As his fights tell it. */
  damage: number;
  /** The latest. */
  at: number;
}

export interface BossBattle {
  /** What he has lost of his health, by all of them. */
  damage: number;
  /** Who brought him down; 0 as long as he stands. */
  killer: number;
  /** By member. */
  hits: Record<number, BossHits>;
}

export interface GuildNews {
  id: number;
  at: number;
  text: string;
  /** Whom it is about. */
  name: string;
}

export interface Guild {
  readonly id: number;
  name: string;
  icon: number;
  joinType: GuildJoinType;
  joinCondition: number;
  readonly created: number;
  readonly founder: number;
  notice: string;
  exp: number;
  /** When each was last changed. */
  changes: { texts: number; icon: number; joining: number };
  /** By person: players and inhabitants alike. */
  members: Record<number, Membership>;
  /** By person, since when they wait. */
  applicants: Record<number, number>;
  news: GuildNews[];
  /** When members signed in this week. */
  signIns: number[];
  bossId: number;
  /** By boss. */
  bosses: Record<number, BossBattle>;
  /** Up to when its inhabitants have done what they do by themselves. */
  lived: number;
}

declare module "../shared_book" {
  interface SharedSlots {
    /** The id of the latest that was founded. */
    guildIds: { last: number };
  }
  interface SharedShelves {
    guilds: Guild;
  }
}

const FIRST_ID = 10_001;
/** What a member brings the guild on a usual day. */
const DAILY_EXP = 30;
const LONGEST_NEWS = 60;

/** The guilds that players have to do with. */
export const touchedGuilds = ({ shared }: Players) =>
  shared
    .shelf("guilds")
    .all()
    .map(([, guild]) => guild);

/** Nothing for a guild that does not exist. */
export function findGuild(players: Players, id: number): Readonly<Guild> | undefined {
  const known = players.shared.shelf("guilds").look(id);
  if (known) return known;
  const made = peopleOf(players).guild(id);
  return made && guildOfInhabitants(players, made);
}

/** The same, to be changed. */
export function openGuild(players: Players, id: number): Guild | undefined {
  const found = findGuild(players, id);
  return found && players.shared.shelf("guilds").open(id, () => found);
}

export function allGuilds(players: Players): Readonly<Guild>[] {
  const founded = touchedGuilds(players);
  const isKnown = new Set(founded.map(({ id }) => id));
  const others = peopleOf(players)
    .guilds()
    .filter(({ id }) => !isKnown.has(id))
    .map((guild) => guildOfInhabitants(players, guild));
  return [...founded, ...others];
}

/** The guild of a player or an inhabitant. Some inhabitants have followed a player into his. */
export function guildOf(players: Players, personId: number): Readonly<Guild> | undefined {
  const guildId = peopleOf(players).find(personId)?.guildId;
  if (guildId) return findGuild(players, guildId);
  if (!isInhabitant(personId)) return undefined;
  return touchedGuilds(players).find(({ members }) => members[personId]);
}

type Foundation = Pick<Guild, "icon" | "joinType" | "joinCondition" | "founder">;

export function foundGuild(players: Players, foundation: Foundation): Guild {
  const ids = players.shared.open("guildIds", () => ({ last: FIRST_ID - 1 }));
  ids.last += 1;
  const guild = newGuild({
    ...foundation,
    id: ids.last,
    name: `i18n_885(${ids.last})`,
    created: seconds(),
  });
  players.shared.shelf("guilds").put(guild.id, guild);
  return guild;
}

export function closeGuild(players: Players, id: number) {
  players.shared.shelf("guilds").remove(id);
}

const newGuild = (foundation: Foundation & Pick<Guild, "id" | "name" | "created">): Guild => ({
  notice: "",
  exp: 0,
  changes: { texts: 0, icon: 0, joining: 0 },
  members: {},
  applicants: {},
  news: [],
  signIns: [],
  bossId: 1,
  bosses: {},
  lived: seconds(),
  ...foundation,
});

/** As it is today, when no player has ever had to do with it. */
function guildOfInhabitants(players: Players, { id, name, icon, members }: InhabitantsGuild): Guild {
  const created = midnightBefore(Math.floor(players.opened / 1000));
  // The clock may have been set back since the world began.
  const days = Math.max(0, Math.floor((seconds() - created) / TIME_ONE_DAY_SEC));
  const [leader, vice] = members;
  const guild = newGuild({
    ...{ id, name, icon, created, founder: leader.id },
    joinType: id % 2 ? GuildJoinType.Free : GuildJoinType.Approval,
    joinCondition: 1,
  });
  guild.exp = days * members.length * DAILY_EXP;
  guild.bossId = Math.min(1 + days, Object.keys(tables.GuildBossConfigData.getAll()).length);
  guild.lived = midnightBefore(seconds());
  guild.signIns = earlierSignIns(
    members.map((member) => member.id),
    guild.lived,
  );
  const positions = new Map([
    [leader.id, GuildPosition.President],
    [vice.id, GuildPosition.Vice],
  ]);
  for (const member of members) {
    const position = positions.get(member.id) ?? GuildPosition.Member;
    guild.members[member.id] = { joined: created, position };
  }
  return guild;
}

// What follows from the rest

export const memberIds = (guild: Readonly<Guild>) => Object.keys(guild.members).map(Number);

/** Of all members together. */
export const powerOf = (players: Players, guild: Readonly<Guild>) =>
  memberIds(guild).reduce((sum, id) => sum + (peopleOf(players).find(id)?.power ?? 0), 0);

export const presidentOf = (guild: Readonly<Guild>) =>
  memberIds(guild).find((id) => guild.members[id].position === GuildPosition.President) ?? 0;

export function levelOf({ exp }: Readonly<Guild>) {
  const rows = Object.values(tables.GuildGrowConfigData.getAll());
  return rows.find(({ ExpCount }) => exp < ExpCount)?.ID ?? rows.length;
}

export const isFull = (guild: Readonly<Guild>) =>
  memberIds(guild).length >= (growthAt(tables.GuildGrowConfigData, levelOf(guild))?.Count ?? 0);

/** Writes into the guild's log. The text has a place for the name. */
export function tellNews(guild: Guild, text: string, name = "", at = seconds()) {
  const id = (guild.news.at(-1)?.id ?? 0) + 1;
  guild.news = [...guild.news, { id, at, text, name }].slice(-LONGEST_NEWS);
}
