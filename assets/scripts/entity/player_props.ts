import "./game_player";
import type { GamePlayer } from "./game_player";
import { GamePlayerProp } from "./player_prop_records";
import { recordClass } from "./record_class";

/** The parts of a player's record. A class has none before its module is loaded, so nobody asks for them by its name. */
export const playerFields = recordClass("GamePlayer").fields;

/** Some properties have slots of the player's own, the others stand together in `OtherPropMgr`. */
export function playerProp(player: GamePlayer, name: string) {
  return propIn(player, name) ?? propIn(player.OtherPropMgr, name);
}

function propIn(holder: object, name: string) {
  const held = (holder as Record<string, unknown>)[name];
  return held instanceof GamePlayerProp ? held : undefined;
}

/** The bonus areas that count for a property: recovery takes those of life, though its `Delta` is its own. */
export function propAreas(player: GamePlayer, name: string) {
  return playerProp(player, name === "RecoverProp" ? "HpProp" : name)?.MultiArea;
}
