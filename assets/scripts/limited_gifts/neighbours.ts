import { neighbour } from "#scripts/client_core/business";

/* Looked up when they are needed, and missing while their features are. */

/** Fights and maps that no window may cover. */
export const isPlayerBusy = () =>
  Boolean(
    neighbour<{ isInGvgScene(): boolean }>("GameDataGVG")?.isInGvgScene() ||
      neighbour<{ bFighting: boolean }>("tiangong_data")?.bFighting,
  );
