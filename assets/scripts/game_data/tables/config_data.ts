/** Rows by the value of a column. Has no prototype, so that a key such as "constructor" finds nothing. */
export type Keyed<Entry> = Record<string | number, Entry>;

/** Indexes rows by the value of a column. Later rows replace earlier ones. */
export function keyRows<Row>(rows: readonly Row[], column: keyof Row & string): Keyed<Row> {
  const keyed: Keyed<Row> = Object.create(null);
  for (const row of rows) keyed[row[column] as string] = row;
  return keyed;
}

/** Groups rows by the value of a column, in table order: level or star n of a group is its entry n - 1. */
export function groupRows<Row>(rows: readonly Row[], column: keyof Row & string): Keyed<Row[]> {
  const groups: Keyed<Row[]> = Object.create(null);
  for (const row of rows) {
    const value = row[column] as string;
    groups[value] ??= [];
    groups[value].push(row);
  }
  return groups;
}

/** A data table with access by key. */
export class ConfigData<Row extends object> {
  /** Rows by key: integer keys first, in ascending order, then the others in table order. */
  readonly _cfgs: Keyed<Row> = Object.create(null);

  /** `rows` is undefined if the table failed to load. */
  constructor(
    /** In table order. Subclasses build their indexes from it in their field initializers. */
    protected readonly rows: readonly Row[] = [],
    keyColumn = "ID",
  ) {
    this.parseConfig(rows, keyColumn);
  }

  getOne(key: number | string): Row | undefined {
    return this._cfgs[key];
  }

  getAll(): Readonly<Keyed<Row>> {
    return this._cfgs;
  }

  getField<Column extends keyof Row>(key: number | string, column: Column): Row[Column] | undefined {
    return this._cfgs[key]?.[column];
  }

  /** Fills `_cfgs`. Runs before the fields of a subclass exist. */
  protected parseConfig(rows: readonly Row[], keyColumn: string) {
    Object.assign(this._cfgs, keyRows(rows, keyColumn as keyof Row & string));
  }
}

/** A data table with access by key and as a list. */
export class ConfigArrayData<Row extends object> extends ConfigData<Row> {
  readonly _cfgArray = this.rows;

  getArray(): readonly Row[] {
    return this._cfgArray;
  }
}
