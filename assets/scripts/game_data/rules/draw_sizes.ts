import type { DrawCardConstConfigData } from "../tables/draw_tables";

/**
 * Returns the number of items in a free draw, or in one for an ad. It grows with each ad that the player has
 * ever watched for the pool, up to a maximum.
 */
export function getAdDrawCount(constants: DrawCardConstConfigData, watchedAds: number) {
  const getConstant = (name: "adCallinitial" | "adAdd" | "adAddMaxCount") => constants.getConst(name) ?? 0;
  return Math.min(
    getConstant("adCallinitial") + watchedAds * getConstant("adAdd"),
    getConstant("adAddMaxCount"),
  );
}
