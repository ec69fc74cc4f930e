import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/facts/const2";
import { GameDataRemains } from "./gamedata_remains";

/** Of a relic by its id, of a type by its number. */
export const relicPicture = (id: number) => `${Const.RemainsPath}remains_${id}`;

export const relicName = (id: number) => GameDataRemains.getInfoById(id)?.Name ?? "";

/** What the relic does in a fight while it is worn. */
export function relicEffect(id: number) {
  const group = GameDataRemains.getInfoById(id)?.SkillGroupID ?? 0;
  return ConfigLoad.SkillData.getDataById(group * 1000 + 1)?.SkillInfo ?? "";
}
