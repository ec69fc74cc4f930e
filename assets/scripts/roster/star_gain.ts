import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";

const formatPercent = (fraction: number) => `+${Math.round(100 * fraction)}%`;

/**
 * Returns what a star adds to a gloop, compared with the previous star. Undefined if there is no such star.
 */
export function getStarGain(gloopId: number, star: number) {
  const stars = ConfigLoad.GloopPromoteConfigData;
  const quality = GameDataRole.getQuality(gloopId);
  const current = stars.getOneByQualityAndStar(quality, star);
  if (!current) return undefined;
  const previous = stars.getOneByQualityAndStar(quality, star - 1);
  return {
    ...GameDataRole.getShowPromoteEffect(gloopId, current, previous),
    levels: [star - 1, star].map((count) => GameDataRole.getMaxLevelByStar(gloopId, count)),
    attack: [previous?.attrValue ?? 0, current.attrValue].map(formatPercent),
  };
}
