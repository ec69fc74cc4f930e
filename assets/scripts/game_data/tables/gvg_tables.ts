import { ConfigData, groupRows } from "./config_data";
import type { TableRow } from "./table_rows";

type MapRow = TableRow<"GVGMapConfigData">;
type Award = TableRow<"GVGAwardConfigData">;

/** A tile of the guild war's map. */
export interface GVGTile extends MapRow {
  x: number;
  y: number;
  uuid: number;
}

/** Returns a tile ID derived from the coordinates. It isn't the ID of the tile's table row. */
export function getTileUuid(x: number, y: number): number {
  return y * 1000 + x;
}

export class GVGMapData extends ConfigData<GVGTile> {
  private readonly maxX = Math.max(0, ...this.rows.map((tile) => tile.x));
  private readonly maxY = Math.max(0, ...this.rows.map((tile) => tile.y));

  constructor(rows: readonly MapRow[] = []) {
    super(rows.map((row) => ({ ...row, x: row.X, y: row.Y, uuid: getTileUuid(row.X, row.Y) })));
  }

  getCenterUuid(): number {
    return getTileUuid(Math.ceil(this.maxX / 2), Math.ceil(this.maxY / 2));
  }

  getMaxX(): number {
    return this.maxX;
  }

  getMaxY(): number {
    return this.maxY;
  }
}

const GUILD_REWARD_TYPE = 1;

export class GVGAwardConfigData extends ConfigData<Award> {
  private readonly byType = groupRows(this.rows, "RewardType");
  private readonly lastWar = Math.max(...this.rows.map(({ WarIdEnd }) => WarIdEnd));
  /** Guild rewards of each war, in table order. */
  private readonly wars = groupByWar(this.byType[GUILD_REWARD_TYPE] ?? []);

  getRewards(type: number): Award[] | undefined {
    return this.byType[type];
  }

  /** Returns the reward for a 1-based rank in a war. Wars and ranks beyond the table get its last reward. */
  findReward(type: number, warId: number, rank: number) {
    const war = Math.min(warId, this.lastWar);
    return this.byType[type]?.findLast(
      (row) => row.WarIdStart <= war && war <= row.WarIdEnd && row.RankSart <= rank,
    );
  }

  /**
   * Returns the guild rewards of a war. `warIndex` is its index in the table. Wars beyond the table have the
   * rewards of the first one.
   */
  getGuildRewards(warIndex = 0): Award[] | undefined {
    return this.wars[warIndex] ?? this.wars[0];
  }

  getWarCount(): number {
    return this.wars.length;
  }

  protected override parseConfig() {
    // Needs no index by ID, because rewards are only read by kind.
  }
}

/** Groups rows by war, in table order, which isn't necessarily the order of their IDs. */
function groupByWar(rows: Award[]): Award[][] {
  const wars = new Map<number, Award[]>();
  for (const row of rows) wars.set(row.WarIdStart, [...(wars.get(row.WarIdStart) ?? []), row]);
  return [...wars.values()];
}
