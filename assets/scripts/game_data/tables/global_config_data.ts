import { ConfigData } from "./config_data";
import type { TableRow } from "./table_rows";

/** Single settings by number. Each value is a text; whoever reads it knows its form. */
export class GlobalConfigData extends ConfigData<TableRow<"GlobalConfigData">> {
  /** 0 also where the value holds no number. */
  getInt(id: number | string): number {
    return Number.parseInt(this.getString(id), 10) || 0;
  }

  getString(id: number | string): string {
    return this.getField(id, "Value") ?? "";
  }
}
