import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { LoadedTables, TableName } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import "#scripts/launch/local_config_event";

/** Responds to `COLLECT_CONFIG_START` with the tables that a module needs. */
export const addRequiredTables = (names: readonly TableName[]) =>
  Notifier.trigger(
    FrameEvent.COLLECT_CONFIG_END,
    names.map((name) => `ClientConfig/${name}`),
  );

/**
 * For modules that keep their own tables: `onLoaded` receives them once all tables have loaded. New features
 * don't need this, since `ConfigLoad` holds every table.
 */
export function subscribeToTables(
  owner: object,
  names: readonly TableName[],
  onLoaded: (tables: LoadedTables) => void,
) {
  Notifier.listen(FrameEvent.COLLECT_CONFIG_START, () => addRequiredTables(names), owner);
  Notifier.listen(GameEventType.CONFIG_LOADED, onLoaded, owner);
}
