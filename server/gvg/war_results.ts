import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGVGGuild, GameGVGPlayer, GVGMain } from "#scripts/entity/guild_war_records";
import type { GvGRankUnit, GvGSettlement } from "#scripts/entity/guild_war_result_records";
import { rankGuilds, rankPlayers } from "#scripts/game_data/rules/guild_war_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { sendMail } from "#server/game/mail";
import type { Players } from "#server/game/players";
import { advanceQuests } from "#server/game/quest_progress";
import { tables } from "#server/game/tables";

/**
 * `RewardType` of the prizes for guilds and for players, and the ID of the mail that they are attached to.
 */
const PRIZE_TYPES = { guild: { type: 1, mailId: 5 }, player: { type: 2, mailId: 12 } } as const;

export const createGuildEntry = (guild: GameGVGGuild): GvGRankUnit =>
  Object.assign(new GameEntity.GvGRankUnit(), {
    ID: guild.GuildID,
    GuildId: guild.GuildID,
    Score: guild.GuildScore,
    Name: guild.GuildName,
    ServerID: guild.ServerId,
    Level: guild.GuildLevel,
    GuildIcon: guild.GuildIcon,
    ScoreUpdateTime: guild.ScoreUpdateTime,
  });

export const createPlayerEntry = (player: GameGVGPlayer): GvGRankUnit =>
  Object.assign(new GameEntity.GvGRankUnit(), {
    ID: player.PlayerId,
    GuildId: player.GuildId,
    Score: player.PlayerScore,
    KillPlayerNum: player.KillPlayerNum,
    KillCityNum: player.KillCityNum,
    Name: player.Name,
    image_url: player.image_url,
    gloop_image: player.gloop_image,
    ServerID: player.ServerId,
    ScoreUpdateTime: player.ScoreUpdateTime,
  });

/** Returns the final rankings of guilds and players, by 0-based rank. */
export function createResults({ GVGGuild, GVGPlayer, WarID }: GVGMain): GvGSettlement {
  const results = new GameEntity.GvGSettlement();
  results.WarID = WarID;
  for (const [index, guild] of rankGuilds(GVGGuild.values()).entries())
    results.GuildGVGRank.add(index, createGuildEntry(guild));
  for (const [index, player] of rankPlayers(GVGPlayer.values()).entries())
    results.PlayerGVGRank.add(index, createPlayerEntry(player));
  return results;
}

/**
 * Mails the players the prizes for their own rank and for their guild's, and counts their scores towards
 * quests.
 */
export function sendPrizes(players: Players, { GuildGVGRank, PlayerGVGRank, WarID }: GvGSettlement) {
  const guildRanks = new Map(GuildGVGRank.values().map(({ GuildId }, index) => [GuildId, index + 1]));
  for (const [index, { ID, GuildId, Score }] of PlayerGVGRank.values().entries()) {
    const player = players.get(ID);
    if (!player) continue;
    advanceQuests(player.record, "gvg_score", Score);
    for (const [{ type, mailId }, rank] of [
      [PRIZE_TYPES.guild, guildRanks.get(GuildId) ?? 0],
      [PRIZE_TYPES.player, index + 1],
    ] as const) {
      const prize = tables.GVGAwardConfigData.findReward(type, WarID, rank);
      if (prize) sendMail(player, mailId, parseItems(prize.Items));
    }
  }
}
