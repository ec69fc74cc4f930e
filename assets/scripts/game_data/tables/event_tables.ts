import { Log } from "#scripts/client_core/reports/log";
import { ConfigData, groupRows, type Keyed } from "./config_data";
import type { TableRow } from "./table_rows";

type Activity = TableRow<"ActivityConfigData">;
type BingoReward = TableRow<"BingoRewardConfigData">;
type DigReward = TableRow<"KuangShanACTConfigData">;
type PartyRow = TableRow<"PartyConfigData">;
type PartyRank = TableRow<"PartyRankConfigData">;

export class ActivityConfigData extends ConfigData<Activity> {
  private readonly byType = groupRows(this.rows, "ActType");

  getCfgsByType(type: string): Activity[] | undefined {
    return this.byType[type];
  }
}

export class BingoRewardConfigData extends ConfigData<BingoReward> {
  private readonly versions: Keyed<Keyed<BingoReward[]>> = Object.create(null);

  /** Returns the rewards of a type in a version of the event, sorted by `TypeParam`. */
  getRewardsByVersionType(version: number | string, type: number | string): BingoReward[] | undefined {
    this.versions[version] ??= groupRows(
      Object.values(this._cfgs)
        .filter((row) => row.Version === Number(version))
        .sort((a, b) => a.TypeParam - b.TypeParam),
      "Type",
    );
    return this.versions[version][type];
  }
}

/** Rewards of the event in which players dig for their home region. */
export class KuangShanACTConfigData extends ConfigData<DigReward> {
  private readonly byType = groupRows(this.rows, "Type");

  /** Returns the rewards of a type. 1: for the player's own depth, 2: for the depth of the whole country. */
  getCfgByType(type: number): DigReward[] {
    return this.byType[type] ?? [];
  }
}

export interface PartyLevel extends PartyRow {
  /** Experience needed to get from this level to the next; -1 for the last one. */
  max: number;
}

export class PartyConfigData extends ConfigData<PartyLevel> {
  readonly arr = toListById(this.rows);

  constructor(rows: readonly PartyRow[] = []) {
    reportEmptyTable("PartyConfigData", rows);
    super(
      rows.map((row, i) => ({
        ...row,
        max: i + 1 < rows.length ? rows[i + 1].experience - row.experience : -1,
      })),
    );
  }
}

export class PartyRankConfigData extends ConfigData<PartyRank> {
  readonly arr = toListById(this.rows);

  constructor(rows: readonly PartyRank[] = []) {
    reportEmptyTable("PartyRankConfigData", rows);
    super(rows);
  }

  getReward(rank: number): string[] {
    if (!(rank > 0)) return [];
    return this.arr.find((band) => band.RankSart <= rank && rank <= band.RankEnd)?.Items ?? [];
  }

  protected override parseConfig() {
    // Needs no index by ID, because rewards are only read by rank.
  }
}

/** Returns a list in which entry n - 1 is the row with ID n. */
function toListById<Row extends { ID: number }>(rows: readonly Row[]): Row[] {
  const list: Row[] = [];
  for (const row of rows) list[row.ID - 1] = row;
  return list;
}

function reportEmptyTable(table: string, rows: readonly object[]) {
  if (!rows.length) Log.e(table, "配置数据为空,查看下调用堆栈吧");
}
