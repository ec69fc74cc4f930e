import { installFakeClock } from "#engine/clock";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { GameEntity } from "#scripts/entity/game_entity";
import { rebuildAccessors } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { loadTablesFromFolder } from "#server/load_tables";

export const tables = loadTablesFromFolder();

export const clock = installFakeClock();

/** The player's record in tests of single managers. */
export let player = new GameEntity.GamePlayer();

/** Replaces the manager of a feature. Without `manager`, the feature is missing. */
export function setManager(name: string, manager?: object) {
  if (manager) bus.subModules.set(name, manager);
  else bus.subModules.delete(name);
}

/**
 * Publishes the tables as the game does at its start: first updates the accessors in `ConfigLoad`, then
 * notifies the listeners.
 */
export function publishTables(loaded: LoadedTables = tables) {
  rebuildAccessors(loaded);
  Notifier.trigger(GameEventType.CONFIG_LOADED, loaded);
}

export function resetPlayer() {
  player = new GameEntity.GamePlayer();
  return player;
}

GameDataPlayer.getGamePlayer = () => player;
