/**
 * One of the battle's data tables: its rows in table order, and each by its id. The battle may need a row in another
 * form than the one that is loaded.
 */
export class FightConfigData<Row extends { ID: number }, Loaded = Row> {
  readonly cfgs: readonly Row[];
  private readonly rowsById: ReadonlyMap<number, Row>;

  constructor(rows: readonly Loaded[] = []) {
    this.cfgs = rows.map((row) => this.parseConfig(row));
    this.rowsById = new Map(this.cfgs.map((row) => [row.ID, row]));
  }

  /**
   * Turns a row into the form that the battle runs on. The loaded one has to stay as it is, because the accessors can
   * be built again from it. Called once a row, by this constructor: a derived class has no fields yet.
   */
  protected parseConfig(row: Loaded): Row {
    return row as unknown as Row;
  }

  getDataById(id: number): Row | undefined {
    return this.rowsById.get(id);
  }
}
