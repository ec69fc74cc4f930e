import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { neighbour } from "#scripts/client_core/business";
import { SystemInfo } from "#scripts/client_core/system_info";

/*
 * What the personal screen asks of features that load beside it, or not at all. Each is looked up when it is needed,
 * and missing while its feature is.
 */

interface Gear {
  getEquipWeapon(): number;
  getEquipArmor(): number;
}

interface Wings {
  /** The senior wing that the wing group has grown into. */
  getSernorByWingGroupId(wingGroupId: number): number | undefined;
  getIdBySeniorGroupId(seniorGroupId: number): number;
  getSeniorWingLevel(seniorGroupId: number): number;
  /** Two zeros take the wings away. */
  setOhterPlayerWingSpine(skeleton: Skeleton, wingGroupId: number, seniorWingId: number): void;
  openWingWindow(gloopId: number): void;
}

/** A mount is drawn in two halves, with the rider between them. */
export interface MountFigure {
  front: string;
  back: string;
  offsetY: number;
  uiOffsetXY?: Point | null;
}

interface Mounts {
  isMountOPen(): boolean;
  getMountType(mountId: number): number | undefined;
  getSpineInfo(mountId: number): MountFigure | null;
}

interface Pacts {
  getContractUnLockKey(): string;
}

interface Guide {
  registerTargetHandler(
    type: string,
    getter: (target: { index: number }) => Node | undefined,
    owner: object,
  ): void;
  registerCondHandler(name: string, check: (condition: { index: number }) => boolean, owner: object): void;
}

export const gear = () => neighbour<Gear>("gamedata_equip");
export const wings = () => neighbour<Wings>("GameDataWing");
export const mounts = () => neighbour<Mounts>("GameDataMount");
export const pacts = () => neighbour<Pacts>("Contract");
export const guide = () => neighbour<Guide>("GuideManager");

/** Switches that other features declare; missing with their feature. */
interface Switches {
  Artifact?: unknown;
  Wing?: unknown;
  Mount?: unknown;
}

export const switches = () => SystemInfo as Switches;
