import { GameEntity } from "#scripts/entity/game_entity";
import type { Handlers } from "../handler";
import { peopleOf } from "../inhabitants/people";
import { listImage } from "../list_image";
import type { Players } from "../players";
import { allGuilds, type Guild, levelOf, powerOf, presidentOf } from "./guild_book";

/** Number of guilds in the ranking. All others have no rank. */
const LONGEST = 100;

function entryOf(players: Players, guild: Readonly<Guild>, power: number) {
  const entry = Object.assign(new GameEntity.GuildFpRankInfo(), {
    GuildId: guild.id,
    GuildName: guild.name,
    GuildIcon: guild.icon,
    GuildLevel: levelOf(guild),
    GuildFp: Math.round(power),
    PresidentRoleId: presidentOf(guild),
  });
  const president = peopleOf(players).find(entry.PresidentRoleId);
  if (!president) return entry;
  const { face } = president;
  const { gloop, fashion, wing, seniorWing } = face.leader;
  return Object.assign(entry, {
    PresidentName: face.name,
    PresidentBlopId: gloop,
    PresidentUsingTitle: face.title,
    ServerId: face.server,
    PresidentFashionId: fashion,
    PresidentWingId: wing,
    PresidentMountId: face.mount,
    PresidentSeniorWingId: seniorWing,
  });
}

export const handlers: Handlers = {
  Get_guild_fp_rank({ record, players }) {
    const ranked = allGuilds(players)
      .map((guild) => ({ guild, power: powerOf(players, guild) }))
      .sort((a, b) => b.power - a.power)
      .slice(0, LONGEST);
    const entries = ranked.map(({ guild, power }) => entryOf(players, guild, power).MsgWriteAll());
    const RankIndex = ranked.findIndex(({ guild }) => guild.id === record.GuildManager.GuildId) + 1;
    return { RankInfo: listImage(entries), RankIndex };
  },
};
