import { getFeature } from "#scripts/client_core/modules/business";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

/** IDs of the equipment, skill books and pets that the player owned before the last draw. */
let knownIds: ReadonlySet<string> | undefined;

export function rememberGoods() {
  const { EquipManager, SkillManager, PartnerManager } = GameDataPlayer.getGamePlayer();
  const shelves = [EquipManager.Equips, SkillManager.Skills, PartnerManager.Partners];
  knownIds = new Set(shelves.flatMap((shelf) => shelf.keys()));
}

export const isNew = (itemId: number) => knownIds !== undefined && !knownIds.has(`${itemId}`);

/** Whether this is the player's best weapon or armor, and another one is still being worn. */
export function isBetter(itemId: number) {
  const gear = getFeature("gamedata_equip");
  return (
    (gear.canEquipBetterWeapon() && gear.getMaxWeapon() === itemId) ||
    (gear.canEquipBetterArmor() && gear.getMaxArmor() === itemId) ||
    false
  );
}
