/**
 * Base class of the battle's data tables: rows in table order, and by ID. Subclasses can convert the loaded
 * rows.
 */
export class FightConfigData<Row extends { ID: number }, Loaded = Row> {
  readonly cfgs: readonly Row[];
  private readonly rowsById: ReadonlyMap<number, Row>;

  constructor(rows: readonly Loaded[] = []) {
    this.cfgs = rows.map((row) => this.parseConfig(row));
    this.rowsById = new Map(this.cfgs.map((row) => [row.ID, row]));
  }

  /**
   * Converts a loaded row for the battle. Must not change the loaded row, because the accessors may be
   * rebuilt from it. Called by the constructor, so a subclass has no fields yet.
   */
  protected parseConfig(row: Loaded): Row {
    return row as unknown as Row;
  }

  getDataById(id: number): Row | undefined {
    return this.rowsById.get(id);
  }
}
