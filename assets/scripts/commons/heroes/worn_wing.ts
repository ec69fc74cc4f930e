import { getFeature } from "#scripts/client_core/modules/business";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { WingData } from "./personal_role_wing";

/**
 * Returns the wings that a gloop wears. `group` is 0 for none; `senior` is the senior wing that they have
 * become.
 */
export function getWornWing(gloopId: number) {
  const group = GameDataPlayer.getGamePlayer().WingsManager.GloopToWing.get(gloopId) ?? 0;
  const seniorGroup = getFeature("GameDataWing").getSernorByWingGroupId(group);
  return {
    group,
    senior: seniorGroup,
    seniorId: seniorGroup ? getFeature("GameDataWing").getIdBySeniorGroupId(seniorGroup) : 0,
  };
}

/** Returns what the wing cell shows for a gloop's wings. Senior wings have stars, the others levels. */
export function getWingData(gloopId: number): WingData {
  const { group, senior } = getWornWing(gloopId);
  if (senior)
    return { itemId: senior, star: getFeature("GameDataWing").getSeniorWingLevel(senior), isShowLock: false };
  const wing = GameDataPlayer.getGamePlayer().WingsManager.Wings.get(group);
  return { itemId: group, wingLv: wing?.Level ?? 0, isShowLock: false };
}
