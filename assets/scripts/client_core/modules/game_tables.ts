/** The tables of `ConfigLoad`, which are declared in its own file. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by `config_load.ts`
export interface GameTables {}

/**
 * Accessors of the data tables, for folders that can't import them. Undefined until the tables have loaded.
 */
export const getGameTables = () => (globalThis as { ConfigLoad?: Partial<GameTables> }).ConfigLoad;

/** Returns a setting of the tables as a string, "" if there is none. */
export const getGlobalSetting = (id: number) =>
  getGameTables()?.GlobalConfigData?.getField(id, "Value") ?? "";
