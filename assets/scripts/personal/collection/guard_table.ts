import { Notifier } from "#scripts/client_core/events/notifier";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/facts/game_event";
import "#scripts/launch/local_config_event";

export type Guard = TableRow<"GuardConfigData">;

/** The table of the guards, which comes with the others at the start: long before anybody opens the book. */
class GuardTable {
  private rows = new ConfigData<Guard>();

  constructor() {
    Notifier.listen(GameEventType.COLLECT_CONFIG_START, this.order, this);
    Notifier.listen(GameEventType.CONFIG_LOADED, this.fill, this);
  }

  getAll(): Guard[] {
    return Object.values(this.rows.getAll());
  }

  private order() {
    Notifier.trigger(GameEventType.COLLECT_CONFIG_END, ["ClientConfig/GuardConfigData"]);
  }

  private fill({ GuardConfigData }: LoadedTables) {
    this.rows = new ConfigData(GuardConfigData);
  }
}

export const guardTable = new GuardTable();
