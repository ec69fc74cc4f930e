import type { Skeleton } from "#engine/widgets/skeleton";
import { neighbour } from "#scripts/client_core/business";
import { SystemInfo } from "#scripts/client_core/system_info";

/*
 * What the roster asks of features that load beside it, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

interface Wings {
  /** The wings that the gloop wears; none take the figure away. */
  setWingSpine(skeleton: Skeleton, gloopId: number): void;
  setOhterPlayerWingSpine(skeleton: Skeleton, wingGroupId: number, seniorWingId: number): void;
  getSernorByWingGroupId(wingGroupId: number): number | undefined;
  getSeniorWingLevel(seniorGroupId: number): number;
  openWingWindow(gloopId: number): void;
}

interface FirstRecharge {
  /** Forgets the gloop that the player has just got. */
  clearStorage(): void;
}

interface AdRewards {
  getBtnAdStatus(place: number): { cnt: number; maxCnt: number };
  /** Fails with the words for the player, or with nothing. */
  btnClickEvent(place: number): Promise<unknown>;
}

interface Handbook {
  unlockRole?: boolean;
}

interface Guide {
  registerTargetHandler(type: string, getter: (target: { index?: number }) => unknown, owner: object): void;
}

export const wings = () => neighbour<Wings>("GameDataWing");
export const firstRecharge = () => neighbour<FirstRecharge>("gamedata_first_recharge");
export const adRewards = () => neighbour<AdRewards>("ButtonEventInterface");
export const handbook = () => neighbour<Handbook>("GameDataHandbook");
export const guide = () => neighbour<Guide>("GuideManager");

/** Switches that other features declare; missing with their feature. */
interface Switches {
  Artifact?: unknown;
  Wing?: unknown;
  closeFirstRecharge?: unknown;
  showShop?: unknown;
}

export const switches = () => SystemInfo as Switches;
