import { neighbour } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/*
 * What the roster asks of features that load beside it, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

export const wings = () => neighbour("GameDataWing");
export const firstRecharge = () => neighbour("gamedata_first_recharge");
export const handbook = () => neighbour("GameDataHandbook");
export const guide = () => neighbour("GuideManager");

/** Switches that other features declare; missing with their feature. */
interface Switches {
  Artifact?: unknown;
  Wing?: unknown;
  closeFirstRecharge?: unknown;
  showShop?: unknown;
}

export const switches = () => SystemInfo as Switches;
