import { ConfigData, groupRows, type Keyed, keyRows } from "./config_data";
import type { TableRow } from "./table_rows";

type Target = TableRow<"LegendDrawCardData">;

export class DrawCardConfigData extends ConfigData<TableRow<"DrawCardConfigData">> {
  private readonly levels = groupRows(this.rows, "type");

  /** Returns the experience that fills the bar at this level. `type` is "equip", "skill" or "partner". */
  getExp(level: number, type: string): number | undefined {
    return this.levels[type]?.[level - 1]?.exp;
  }

  /**
   * Returns the weight of each quality at this level, beginning with the lowest quality. A level above the
   * last one has the weights of the last one, because there used to be more levels.
   */
  getWeights(level: number, type: string): number[] {
    const rows = this.levels[type] ?? [];
    const row = rows[Math.min(level, rows.length) - 1];
    if (!row) return [];
    const { whiteWeight, greenWeight, blueWeight, purpleWeight, orangeWeight, cyanWeight, redWeight } = row;
    return [whiteWeight, greenWeight, blueWeight, purpleWeight, orangeWeight, cyanWeight, redWeight];
  }
}

export class DrawCardConstConfigData extends ConfigData<TableRow<"DrawCardConstConfigData">> {
  /** Reads a setting from the first row. The other rows are only used for prices in tickets. */
  getConst(column: keyof TableRow<"DrawCardConstConfigData">): number | undefined {
    return this.getField(1, column);
  }
}

export class HeroDrawProbConfigData extends ConfigData<TableRow<"HeroDrawProbData">> {
  private readonly pools = groupRows(this.rows, "cardPoolId");

  getPoolData(cardPoolId: number | string): TableRow<"HeroDrawProbData">[] | undefined {
    return this.pools[cardPoolId];
  }

  protected override parseConfig() {
    // Needs no index by ID, because rows are only read by pool.
  }
}

/** Gloops that a player can choose as guaranteed reward. They are identified by item, not by row ID. */
export class LegendDrawCardData extends ConfigData<Target> {
  private readonly targets = keyRows(this.rows, "itemId");

  override getOne(itemId: number | string): Target | undefined {
    return this.targets[itemId];
  }

  override getAll(): Readonly<Keyed<Target>> {
    return this.targets;
  }

  protected override parseConfig() {
    // Needs no index by ID, because `targets` is used instead.
  }
}
