import "./game_player";
import type { GamePlayer } from "./game_player";
import { GamePlayerProp } from "./player_prop_records";
import { getRecordClass } from "./record_class";

/**
 * Fields of a player's record. Import this instead of calling `getRecordClass("GamePlayer")`, which has no
 * fields until the record's module has loaded.
 */
export const playerFields = getRecordClass("GamePlayer").fields;

/** Returns a property of the player, which has a slot of its own or is in `OtherPropMgr`. */
export function getPlayerProp(player: GamePlayer, name: string) {
  return findProp(player, name) ?? findProp(player.OtherPropMgr, name);
}

function findProp(holder: object, name: string) {
  const value = (holder as Record<string, unknown>)[name];
  return value instanceof GamePlayerProp ? value : undefined;
}

/** Returns the bonuses of a property by area. Recovery uses those of health, but has its own `Delta`. */
export function getPropAreas(player: GamePlayer, name: string) {
  return getPlayerProp(player, name === "RecoverProp" ? "HpProp" : name)?.MultiArea;
}
