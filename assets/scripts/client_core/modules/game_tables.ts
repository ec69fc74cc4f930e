/** The part of the game's data tables that is read before the folder that holds their accessors. */
export interface GameTables {
  /** Single settings by number. */
  GlobalConfigData: { getField(id: number, column: "Value"): string | undefined };
}

/**
 * The accessors of the data tables; nothing before the tables have loaded. Folders in between add the lines
 * that they read to `GameTables`.
 */
export const gameTables = () => (globalThis as { ConfigLoad?: Partial<GameTables> }).ConfigLoad;

/** A setting of the tables as text; empty while there is none. */
export const globalSetting = (id: number) => gameTables()?.GlobalConfigData?.getField(id, "Value") ?? "";
