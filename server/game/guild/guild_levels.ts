import type { GamePlayer } from "#scripts/entity/game_player";

/*
 * The level of each player's guild, which unlocks features. It is stored here because code that needs it
 * can't import the guilds.
 */
const levels = new WeakMap<GamePlayer, number>();

export function setPlayerGuildLevel(record: GamePlayer, level: number) {
  levels.set(record, level);
}

/** Returns the level of the player's guild. Undefined if they have none, or if the level isn't known yet. */
export const getPlayerGuildLevel = (record: GamePlayer) =>
  record.GuildManager.GuildId > 0 ? levels.get(record) : undefined;
