import { type Keyed, keyRows } from "./config_data";
import type { TableRow } from "./table_rows";

/** Value and price of each level of the properties that players raise with coins. */
export class MainPlayerConfigData {
  private readonly formula: Record<string, number>;
  private readonly upgrades: Keyed<TableRow<"GoldConsumeConfigData">>;

  constructor(
    formulas: readonly TableRow<"AttributeFormulaConfigData">[] = [],
    upgrades: readonly TableRow<"GoldConsumeConfigData">[] = [],
  ) {
    this.formula = { ...formulas[0] };
    this.upgrades = keyRows(upgrades, "PropName");
  }

  /**
   * Returns the value of a property at a level. The server uses the same formula, and the hall logs an error
   * if the results differ.
   */
  getPropValue(name: string, level: number): number {
    const property = name.replace(/Prop$/, "");
    const { [`Base${property}`]: base = 0, [`Increase${property}`]: increase = 0 } = this.formula;
    return base + increase * (Math.max(level, 1) - 1);
  }

  getPropMaxLevel(name: string): number {
    return this.upgrades[name]?.MaxLevel ?? 0;
  }

  /** Returns the price in coins of the upgrade from this level. */
  getPropExpend(name: string, level: number): number {
    const upgrade = this.upgrades[name];
    return upgrade ? Math.round(upgrade.BaseGold * Math.max(level, 1) ** upgrade.GoldPower) : 0;
  }
}
