import type { TableRow } from "#scripts/game_data/tables/table_rows";

type Gloop = TableRow<"GloopHandBookData">;

/** Row of the temple's switch in `GlobalConfigData`. */
export const TEMPLE_ENABLED_ROW = 8000053;
/** Minimum stars for spare fragments. A gloop with fewer stars still needs its fragments itself. */
export const MIN_SPARE_STARS = 9;

/** Whether players can summon a gloop in the temple. */
export const isTempleGloop = ({ quality, SSConsume }: Gloop) => quality === "SSS" && SSConsume > 0;

/** Whether the temple accepts the gloop's spare fragments. */
export const canDonateFragments = ({ quality, fragmentID }: Gloop) => quality === "SS" && fragmentID > 0;
