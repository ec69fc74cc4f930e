/** One of the battle's data tables: its rows in table order, and each by its id. */
export class FightConfigData<Row extends { ID: number }> {
  readonly cfgs: readonly Row[];
  private readonly rowsById = new Map<number, Row>();

  constructor(rows: readonly Row[] = []) {
    this.cfgs = rows;
    for (const row of rows) this.rowsById.set(row.ID, this.parseConfig(row));
  }

  /**
   * Turns a row into the form that the battle runs on. Called once a row, by this constructor: a derived
   * class has no fields yet.
   */
  protected parseConfig(row: Row): Row {
    return row;
  }

  getDataById(id: number): Row | undefined {
    return this.rowsById.get(id);
  }
}
