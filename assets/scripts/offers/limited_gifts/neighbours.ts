import { neighbour } from "#scripts/client_core/modules/business";

/* Looked up when they are needed, and missing while their features are. */

/** Fights and maps that no window may cover. */
export const isPlayerBusy = () =>
  Boolean(neighbour("GameDataGVG")?.isInGvgScene() || neighbour("tiangong_data")?.bFighting);
