import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";

const percent = (fraction: number) => `+${Math.round(100 * fraction)}%`;

/**
 * Returns what a star adds to a gloop, compared with the previous star. Undefined if there is no such star.
 */
export function gainOfStar(gloopId: number, star: number) {
  const stars = ConfigLoad.GloopPromoteConfigData;
  const quality = GameDataRole.getQuality(gloopId);
  const now = stars.getOneByQualityAndStar(quality, star);
  if (!now) return undefined;
  const before = stars.getOneByQualityAndStar(quality, star - 1);
  return {
    ...GameDataRole.getShowPromoteEffect(gloopId, now, before),
    levels: [star - 1, star].map((count) => GameDataRole.getMaxLevelByStar(gloopId, count)),
    attack: [before?.attrValue ?? 0, now.attrValue].map(percent),
  };
}
