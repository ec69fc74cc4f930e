import type { DrawCardConstConfigData } from "../tables/draw_tables";

/** Returns the number of draws for an ad or a free call. It grows with every ad ever watched for the pool. */
export function adDrawSize(constants: DrawCardConstConfigData, watched: number) {
  const constant = (name: "adCallinitial" | "adAdd" | "adAddMaxCount") => constants.getConst(name) ?? 0;
  return Math.min(constant("adCallinitial") + watched * constant("adAdd"), constant("adAddMaxCount"));
}
