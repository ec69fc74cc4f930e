import { ConfigData, groupRows, type Keyed } from "./config_data";
import type { TableRow } from "./table_rows";

type Slot = TableRow<"ContractConfigData">;

/** Slots of the pact pages. */
export class ContractConfigData extends ConfigData<Slot> {
  private readonly pages = groupRows(this.rows, "ContractID");
  readonly pageCnt = Object.keys(this.pages).length;

  getAllContractCfg(): Readonly<Keyed<Slot[]>> {
    return this.pages;
  }

  getContractCfg(contractId: number | string): Slot[] {
    return this.pages[contractId] ?? [];
  }

  protected override parseConfig() {
    // Needs no index by ID, because slots are only read by page.
  }
}
