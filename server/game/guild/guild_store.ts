import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GuildJoinType, GuildPosition, getGrowthRow } from "#scripts/game_data/rules/guild_rules";
import { getMidnightBefore, getNowInSeconds } from "../days";
import { getPlayerDirectory, type InhabitantsGuild, isInhabitant } from "../inhabitants/player_directory";
import type { Players } from "../players";
import { tables } from "../tables";
import { getEarlierSignIns } from "./guild_sign_ins";

/*
 * All guilds: those founded by players, and the inhabitants' own. An inhabitants' guild is calculated from
 * the date until a player interacts with it. From then on it is stored. All times are in seconds.
 *
 * `findGuild` and `findGuildByMember` return a guild for reading, `editGuild` returns one for changes until the next
 * commit.
 */

export interface Membership {
  joined: number;
  position: GuildPosition;
}

export interface BossHits {
  count: number;
  /**
   * Total damage of the member's fights. `getBossDamageShare` tells how much health each fight costs the
   * boss.
   */
  damage: number;
  /** Time of the last fight. */
  at: number;
}

export interface BossBattle {
  /** Health that the boss has lost to all members. */
  damage: number;
  /** ID of the member who defeated the boss, or 0. */
  killer: number;
  /** By the member's ID. */
  hits: Record<number, BossHits>;
}

export interface GuildNews {
  id: number;
  at: number;
  text: string;
  /** Name of the member that the entry is about. */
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
  /** When the texts, the icon and the conditions for joining were last changed. */
  changes: { texts: number; icon: number; joining: number };
  /** Players and inhabitants, by ID. */
  members: Record<number, Membership>;
  /** When each applicant applied, by ID. */
  applicants: Record<number, number>;
  news: GuildNews[];
  /** When members signed in this week. */
  signIns: number[];
  bossId: number;
  /** By boss ID. */
  bosses: Record<number, BossBattle>;
  /** Time up to which the events in the guild have been simulated. */
  lived: number;
}

declare module "../shared_store" {
  interface SharedValues {
    /** ID of the guild that was founded last. */
    guildIds: { last: number };
  }
  interface SharedCollections {
    guilds: Guild;
  }
}

const FIRST_GUILD_ID = 10_001;
/** Experience that a member brings the guild on an average day. */
const DAILY_EXP = 30;
const MAX_NEWS = 60;

/** Returns the stored guilds. All others belong to inhabitants, and are generated when they are needed. */
export const getStoredGuilds = ({ shared }: Players) =>
  shared
    .getCollection("guilds")
    .getAll()
    .map(([, guild]) => guild);

/** Returns a guild for reading, or undefined if it doesn't exist. */
export function findGuild(players: Players, id: number): Readonly<Guild> | undefined {
  const stored = players.shared.getCollection("guilds").read(id);
  if (stored) return stored;
  const generated = getPlayerDirectory(players).findGuild(id);
  return generated && generateGuild(players, generated);
}

/** Returns a guild for editing, or undefined if it doesn't exist. */
export function editGuild(players: Players, id: number): Guild | undefined {
  const guild = findGuild(players, id);
  return guild && players.shared.getCollection("guilds").edit(id, () => guild);
}

export function getGuilds(players: Players): Readonly<Guild>[] {
  const storedGuilds = getStoredGuilds(players);
  const storedIds = new Set(storedGuilds.map(({ id }) => id));
  const generatedGuilds = getPlayerDirectory(players)
    .getGuilds()
    .filter(({ id }) => !storedIds.has(id))
    .map((guild) => generateGuild(players, guild));
  return [...storedGuilds, ...generatedGuilds];
}

/** Returns the guild of a player or an inhabitant. Some inhabitants have joined a player's guild. */
export function findGuildByMember(players: Players, personId: number): Readonly<Guild> | undefined {
  const guildId = getPlayerDirectory(players).find(personId)?.guildId;
  if (guildId) return findGuild(players, guildId);
  if (!isInhabitant(personId)) return undefined;
  return getStoredGuilds(players).find(({ members }) => members[personId]);
}

type Foundation = Pick<Guild, "icon" | "joinType" | "joinCondition" | "founder">;

export function createGuild(players: Players, foundation: Foundation): Guild {
  const ids = players.shared.edit("guildIds", () => ({ last: FIRST_GUILD_ID - 1 }));
  ids.last += 1;
  const guild = buildGuild({
    ...foundation,
    id: ids.last,
    name: `i18n_885(${ids.last})`,
    created: getNowInSeconds(),
  });
  players.shared.getCollection("guilds").put(guild.id, guild);
  return guild;
}

export function removeGuild(players: Players, id: number) {
  players.shared.getCollection("guilds").remove(id);
}

const buildGuild = (foundation: Foundation & Pick<Guild, "id" | "name" | "created">): Guild => ({
  notice: "",
  exp: 0,
  changes: { texts: 0, icon: 0, joining: 0 },
  members: {},
  applicants: {},
  news: [],
  signIns: [],
  bossId: 1,
  bosses: {},
  lived: getNowInSeconds(),
  ...foundation,
});

/** Returns the current state of an inhabitants' guild with which no player has interacted. */
function generateGuild(players: Players, { id, name, icon, members }: InhabitantsGuild): Guild {
  const created = getMidnightBefore(Math.floor(players.openedAt / 1000));
  // Don't let the guild's age be negative, because the clock may have been set back since the game was
  // opened.
  const days = Math.max(0, Math.floor((getNowInSeconds() - created) / TIME_ONE_DAY_SEC));
  const [leader, vice] = members;
  const guild = buildGuild({
    id,
    name,
    icon,
    created,
    founder: leader.id,
    joinType: id % 2 ? GuildJoinType.Free : GuildJoinType.Approval,
    joinCondition: 1,
  });
  guild.exp = days * members.length * DAILY_EXP;
  guild.bossId = Math.min(1 + days, Object.keys(tables.GuildBossConfigData.getAll()).length);
  guild.lived = getMidnightBefore(getNowInSeconds());
  guild.signIns = getEarlierSignIns(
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

// Derived values

export const getMemberIds = (guild: Readonly<Guild>) => Object.keys(guild.members).map(Number);

/** Returns the total power of all members. */
export const getGuildPower = (players: Players, guild: Readonly<Guild>) =>
  getMemberIds(guild).reduce((sum, id) => sum + (getPlayerDirectory(players).find(id)?.power ?? 0), 0);

export const getPresidentId = (guild: Readonly<Guild>) =>
  getMemberIds(guild).find((id) => guild.members[id].position === GuildPosition.President) ?? 0;

export function getGuildLevel({ exp }: Readonly<Guild>) {
  const rows = Object.values(tables.GuildGrowConfigData.getAll());
  return rows.find(({ ExpCount }) => exp < ExpCount)?.ID ?? rows.length;
}

export const isFull = (guild: Readonly<Guild>) =>
  getMemberIds(guild).length >= (getGrowthRow(tables.GuildGrowConfigData, getGuildLevel(guild))?.Count ?? 0);

/** Adds an entry to the guild's log. The text has a placeholder for the name. */
export function addGuildLog(guild: Guild, text: string, name = "", at = getNowInSeconds()) {
  const id = (guild.news.at(-1)?.id ?? 0) + 1;
  guild.news = [...guild.news, { id, at, text, name }].slice(-MAX_NEWS);
}
