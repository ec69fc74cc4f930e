import { ConfigData } from "./config_data";
import type { TableRow } from "./table_rows";

/** Single settings by number. Each value is a string in its own format. */
export class GlobalConfigData extends ConfigData<TableRow<"GlobalConfigData">> {
  /** Returns a setting as an integer, or 0 if it isn't a number. */
  getInt(id: number | string): number {
    return Number.parseInt(this.getString(id), 10) || 0;
  }

  getString(id: number | string): string {
    return this.getField(id, "Value") ?? "";
  }
}
