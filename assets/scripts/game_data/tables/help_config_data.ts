import { ConfigData, groupRows } from "./config_data";
import type { TableRow } from "./table_rows";

export class HelpConfigData extends ConfigData<TableRow<"HelpConfigData">> {
  private readonly topics = groupRows(this.rows, "name");

  getHelpList(topic: string): TableRow<"HelpConfigData">[] {
    return this.topics[topic] ?? [];
  }
}
