import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { LoadedTables, TableName } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/facts/game_event";
import "#scripts/launch/local_config_event";

/** The answer to `COLLECT_CONFIG_START`: tables that somebody can't do without. */
export const nameTables = (names: readonly TableName[]) =>
  Notifier.trigger(
    FrameEvent.COLLECT_CONFIG_END,
    names.map((name) => `ClientConfig/${name}`),
  );

/**
 * For who keeps tables of his own: they are loaded with all others, and then `take` gets them. New features have no need
 * of it, since `ConfigLoad` holds every table.
 */
export function followTables(
  owner: object,
  names: readonly TableName[],
  take: (tables: LoadedTables) => void,
) {
  Notifier.listen(FrameEvent.COLLECT_CONFIG_START, () => nameTables(names), owner);
  Notifier.listen(GameEventType.CONFIG_LOADED, take, owner);
}
