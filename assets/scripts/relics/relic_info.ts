import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { GameDataRemains } from "./gamedata_remains";

/** Path of the image for a relic's ID, or for a type's number. */
export const getRelicImagePath = (id: number) => `${Const.RemainsPath}remains_${id}`;

export const getRelicName = (id: number) => GameDataRemains.getInfoById(id)?.Name ?? "";

/** Describes what the relic does in a fight while it is worn. */
export function getRelicEffect(id: number) {
  const group = GameDataRemains.getInfoById(id)?.SkillGroupID ?? 0;
  return ConfigLoad.SkillData.getDataById(group * 1000 + 1)?.SkillInfo ?? "";
}
