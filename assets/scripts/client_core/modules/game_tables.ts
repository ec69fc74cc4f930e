/** What `ConfigLoad` holds; its file says so. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by `config_load.ts`
export interface GameTables {}

/** The accessors of the data tables, for the folders before theirs; nothing before the tables have loaded. */
export const gameTables = () => (globalThis as { ConfigLoad?: Partial<GameTables> }).ConfigLoad;

/** A setting of the tables as text; empty while there is none. */
export const globalSetting = (id: number) => gameTables()?.GlobalConfigData?.getField(id, "Value") ?? "";
