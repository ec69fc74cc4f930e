import "./game_player";
import type { GamePlayer } from "./game_player";
import { GamePlayerProp } from "./player_prop_records";
import { recordClass } from "./record_class";

/**
 * Fields of a player's record. Import this instead of calling `recordClass("GamePlayer")`, which has no
 * fields until the record's module has loaded.
 */
export const playerFields = recordClass("GamePlayer").fields;

/** Returns a property of the player, which has a slot of its own or is in `OtherPropMgr`. */
export function playerProp(player: GamePlayer, name: string) {
  return propIn(player, name) ?? propIn(player.OtherPropMgr, name);
}

function propIn(holder: object, name: string) {
  const value = (holder as Record<string, unknown>)[name];
  return value instanceof GamePlayerProp ? value : undefined;
}

/** Returns the bonuses of a property by area. Recovery uses those of health, but has its own `Delta`. */
export function propAreas(player: GamePlayer, name: string) {
  return playerProp(player, name === "RecoverProp" ? "HpProp" : name)?.MultiArea;
}
