import type { DrawCardConstConfigData } from "../tables/draw_tables";

/** What an ad or a free call draws: more with every ad that was ever watched for the pool. */
export function adDrawSize(constants: DrawCardConstConfigData, watched: number) {
  const constant = (name: "adCallinitial" | "adAdd" | "adAddMaxCount") => constants.getConst(name) ?? 0;
  return Math.min(constant("adCallinitial") + watched * constant("adAdd"), constant("adAddMaxCount"));
}
