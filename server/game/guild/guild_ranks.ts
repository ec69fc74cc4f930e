import { GameEntity } from "#scripts/entity/game_entity";
import { encodeList } from "../encode_list";
import type { Handlers } from "../handler";
import { getPlayerDirectory } from "../inhabitants/player_directory";
import type { Players } from "../players";
import { type Guild, getGuildLevel, getGuildPower, getGuilds, getPresidentId } from "./guild_store";

/** Maximum number of guilds in the ranking. All others have no rank. */
const MAX_RANK = 100;

function createEntry(players: Players, guild: Readonly<Guild>, power: number) {
  const entry = Object.assign(new GameEntity.GuildFpRankInfo(), {
    GuildId: guild.id,
    GuildName: guild.name,
    GuildIcon: guild.icon,
    GuildLevel: getGuildLevel(guild),
    GuildFp: Math.round(power),
    PresidentRoleId: getPresidentId(guild),
  });
  const president = getPlayerDirectory(players).find(entry.PresidentRoleId);
  if (!president) return entry;
  const { summary } = president;
  const { gloop, fashion, wing, seniorWing } = summary.leader;
  return Object.assign(entry, {
    PresidentName: summary.name,
    PresidentBlopId: gloop,
    PresidentUsingTitle: summary.title,
    ServerId: summary.server,
    PresidentFashionId: fashion,
    PresidentWingId: wing,
    PresidentMountId: summary.mount,
    PresidentSeniorWingId: seniorWing,
  });
}

export const handlers: Handlers = {
  Get_guild_fp_rank({ record, players }) {
    const rankedGuilds = getGuilds(players)
      .map((guild) => ({ guild, power: getGuildPower(players, guild) }))
      .sort((a, b) => b.power - a.power)
      .slice(0, MAX_RANK);
    const entries = rankedGuilds.map(({ guild, power }) => createEntry(players, guild, power).MsgWriteAll());
    const RankIndex = rankedGuilds.findIndex(({ guild }) => guild.id === record.GuildManager.GuildId) + 1;
    return { RankInfo: encodeList(entries), RankIndex };
  },
};
