import { neighbour } from "#scripts/client_core/modules/business";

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

export const ads = () => neighbour("ButtonEventInterface");
export const guide = () => neighbour("GuideManager");
export const crossover = () => neighbour("Linkage86Manager");
export const ratePrompt = () => neighbour("markData");

const NO_ADS: AdStatus = { cnt: 0, maxCnt: 0, totalCnt: 0, leftTime: 0, freeTag: false };

export const adStatus = (place: number) => ads()?.getBtnAdStatus(place) ?? NO_ADS;
