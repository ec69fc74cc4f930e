import type { GamePlayer } from "#scripts/entity/game_player";

/*
 * The level of each player's guild, which opens things for him. Kept apart, because what asks for it is far below
 * the guilds themselves.
 */
const levels = new WeakMap<GamePlayer, number>();

export function noteGuildLevel(record: GamePlayer, level: number) {
  levels.set(record, level);
}

/** Nothing without a guild. */
export const guildLevelOf = (record: GamePlayer) =>
  record.GuildManager.GuildId > 0 ? levels.get(record) : undefined;
