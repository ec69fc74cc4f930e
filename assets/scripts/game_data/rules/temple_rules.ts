import type { TableRow } from "#scripts/game_data/tables/table_rows";

type Gloop = TableRow<"GloopHandBookData">;

/** Row of the temple's switch in `GlobalConfigData`. */
export const TEMPLE_SWITCH = 8000053;
/** A gloop with fewer stars still needs its fragments itself. */
export const SPARE_FROM_STAR = 9;

/** Gloops that come out of the temple and of nowhere else. */
export const isTempleGloop = ({ quality, SSConsume }: Gloop) => quality === "SSS" && SSConsume > 0;

/** Gloops whose spare fragments the temple takes. */
export const feedsTemple = ({ quality, fragmentID }: Gloop) => quality === "SS" && fragmentID > 0;
