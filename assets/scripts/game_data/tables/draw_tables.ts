import { ConfigData, groupRows, type Keyed, keyRows } from "./config_data";
import type { TableRow } from "./table_rows";

type Target = TableRow<"LegendDrawCardData">;

/**
 * Weights of each quality at levels above the table's last one. Only players of an older version have reached
 * these levels, and keep their chances.
 */
const FORMER_LEVEL_WEIGHTS: Record<number, number[] | undefined> = {
  11: [85_100, 90_000, 100_000, 708_760, 12_000, 4000, 140],
  12: [78_100, 85_000, 100_000, 716_720, 15_000, 5000, 180],
  13: [71_100, 80_000, 100_000, 723_650, 18_800, 6200, 250],
  14: [64_100, 75_000, 100_000, 729_370, 23_400, 7800, 330],
  15: [57_100, 70_000, 100_000, 733_350, 29_300, 9800, 450],
  16: [50_100, 65_000, 100_000, 735_490, 36_600, 12_200, 610],
  17: [43_100, 60_000, 100_000, 734_980, 45_800, 15_300, 820],
  18: [36_100, 55_000, 100_000, 731_500, 57_200, 19_100, 1100],
};

export class DrawCardConfigData extends ConfigData<TableRow<"DrawCardConfigData">> {
  private readonly levels = groupRows(this.rows, "type");

  /** Returns the experience that fills the bar at this level. `type` is "equip", "skill" or "partner". */
  getExp(level: number, type: string): number | undefined {
    return this.levels[type]?.[level - 1]?.exp;
  }

  /** Returns the weight of each quality at this level, beginning with the lowest quality. */
  getWeights(level: number, type: string): number[] {
    const row = this.levels[type]?.[level - 1];
    if (!row) return (this.levels[type] && FORMER_LEVEL_WEIGHTS[level]) ?? [];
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
