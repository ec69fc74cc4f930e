import type { Node } from "#engine/node";
import { neighbour } from "#scripts/client_core/business";

/*
 * What the summons ask of features that load beside them. Each is looked up when it is needed, and missing while its
 * feature is.
 */

interface AdStatus {
  /** Ads of today, and how many there may be. */
  cnt: number;
  maxCnt: number;
  /** Ads ever watched. */
  totalCnt: number;
  /** Milliseconds until the next one. */
  leftTime: number;
  /** The player gets the reward without a video. */
  freeTag: boolean;
}

interface Ads {
  getBtnAdStatus(place: number): AdStatus;
  btnClickEvent(place: number): Promise<unknown>;
}

interface Guide {
  // biome-ignore lint/suspicious/noExplicitAny: each target has fields of its own
  registerTargetHandler(type: string, getter: (target: any) => Node | undefined, owner: object): void;
  // biome-ignore lint/suspicious/noExplicitAny: as above
  registerCondHandler(name: string, check: (condition: any) => boolean, owner: object): void;
  setBlockTime(time?: number): void;
}

interface Crossover {
  /** Hides one of the pictures on a screen that players look for during the event. */
  addLinkageIcon(icon: { index: number; view: Node; pos: { x: number; y: number } }): void;
}

export const ads = () => neighbour<Ads>("ButtonEventInterface");
export const guide = () => neighbour<Guide>("GuideManager");
export const crossover = () => neighbour<Crossover>("Linkage86Manager");
export const ratePrompt = () => neighbour<{ popGoodWindow(): void }>("markData");

const NO_ADS: AdStatus = { cnt: 0, maxCnt: 0, totalCnt: 0, leftTime: 0, freeTag: false };

export const adStatus = (place: number) => ads()?.getBtnAdStatus(place) ?? NO_ADS;
