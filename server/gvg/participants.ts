import {
  findGuild,
  type Guild,
  getGuildLevel,
  getGuilds,
  getMemberIds,
} from "#server/game/guild/guild_store";
import {
  getPlayerDirectory,
  getPowerGap,
  type Person,
  sortNearestFirst,
} from "#server/game/inhabitants/player_directory";
import type { Players } from "#server/game/players";

/** The members of a guild who come to a war. */
export interface Party {
  id: number;
  name: string;
  icon: number;
  level: number;
  serverId: number;
  members: readonly Person[];
}

/**
 * Rivals are added up to this number of parties, because there are only this many banners. Guilds of players
 * always take part.
 */
const MAX_PARTIES = 6;
/** Minimum number of inhabitants that a rival guild sends, if it has that many. */
const MIN_RIVAL_SIZE = 2;
/** Inhabitants fill up a party of players to this size. */
const MAX_FILLED_SIZE = 8;

/** Returns this week's parties: the guilds of players who have signed up, and rivals of their strength. */
export function selectParties(players: Players, signUps: readonly number[]): Party[] {
  const signedUp = signUps
    .flatMap((id) => getPlayerDirectory(players).find(id) ?? [])
    .filter(({ guildId }) => guildId > 0);
  if (signedUp.length === 0) return [];
  const power = signedUp.reduce((sum, person) => sum + person.power, 0) / signedUp.length;
  const signedUpGuilds = new Set(signedUp.map(({ guildId }) => guildId));
  const parties = [...signedUpGuilds].flatMap((id) => {
    const guild = findGuild(players, id);
    const comrades = signedUp.filter(({ guildId }) => guildId === id);
    return guild
      ? createParty(guild, [
          ...comrades,
          ...selectNearestInhabitants(players, guild, power, MAX_FILLED_SIZE - comrades.length),
        ])
      : [];
  });
  const size = Math.max(MIN_RIVAL_SIZE, ...parties.map(({ members }) => members.length));
  const rivals = getGuilds(players)
    .filter(({ id }) => !signedUpGuilds.has(id))
    .map((guild) => ({ guild, members: selectNearestInhabitants(players, guild, power, size) }))
    .filter(({ members }) => members.length > 0)
    .sort((a, b) => getAveragePowerGap(a.members, power) - getAveragePowerGap(b.members, power))
    .slice(0, Math.max(0, MAX_PARTIES - parties.length));
  return [...parties, ...rivals.map(({ guild, members }) => createParty(guild, members))];
}

const createParty = (guild: Readonly<Guild>, members: readonly Person[]): Party => ({
  id: guild.id,
  name: guild.name,
  icon: guild.icon,
  level: getGuildLevel(guild),
  serverId: members[0].summary.server,
  members,
});

/** Returns the guild's inhabitants who are nearest to this power. */
function selectNearestInhabitants(players: Players, guild: Readonly<Guild>, power: number, count: number) {
  const inhabitants = getMemberIds(guild).flatMap(
    (id) => getPlayerDirectory(players).getInhabitant(id) ?? [],
  );
  return sortNearestFirst(inhabitants, power).slice(0, Math.max(0, count));
}

const getAveragePowerGap = (members: readonly Person[], power: number) =>
  members.reduce((sum, member) => sum + getPowerGap(member, power), 0) / members.length;
