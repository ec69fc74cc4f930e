import { neighbour } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/*
 * What the personal screen asks of features that load beside it, or not at all. Each is looked up when it is needed,
 * and missing while its feature is.
 */

export const gear = () => neighbour("gamedata_equip");
export const wings = () => neighbour("GameDataWing");
export const mounts = () => neighbour("GameDataMount");
export const pacts = () => neighbour("Contract");
export const guide = () => neighbour("GuideManager");

/** Switches that other features declare; missing with their feature. */
interface Switches {
  Artifact?: unknown;
  Wing?: unknown;
  Mount?: unknown;
}

export const switches = () => SystemInfo as Switches;
