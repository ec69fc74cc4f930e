import type { DrawCardConstConfigData } from "../tables/draw_tables";

/** Returns the number of draws for an ad or a free call. It grows with every ad ever watched for the pool. */
export function getAdDrawCount(constants: DrawCardConstConfigData, watchedAds: number) {
  const getConstant = (name: "adCallinitial" | "adAdd" | "adAddMaxCount") => constants.getConst(name) ?? 0;
  return Math.min(
    getConstant("adCallinitial") + watchedAds * getConstant("adAdd"),
    getConstant("adAddMaxCount"),
  );
}
