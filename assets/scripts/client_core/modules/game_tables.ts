/** The tables of `ConfigLoad`. `config_load.ts` declares them. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by `config_load.ts`
export interface GameTables {}

/**
 * Accessors of the data tables, for folders that can't import them. Undefined until the tables have loaded.
 */
export const getGameTables = () => (globalThis as { ConfigLoad?: Partial<GameTables> }).ConfigLoad;

/** Returns the value in a row of `GlobalConfigData`, or "" if there is none. */
export const getGlobalSetting = (id: number) =>
  getGameTables()?.GlobalConfigData?.getField(id, "Value") ?? "";
