import { getFeature } from "#scripts/client_core/modules/business";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

/** IDs of the equipment, skill books and pets that the player owned before the last draw. */
let ownedIdsBefore: ReadonlySet<string> | undefined;

export function rememberOwnedItems() {
  const { EquipManager, SkillManager, PartnerManager } = GameDataPlayer.getGamePlayer();
  const collections = [EquipManager.Equips, SkillManager.Skills, PartnerManager.Partners];
  ownedIdsBefore = new Set(collections.flatMap((collection) => collection.keys()));
}

export const isNewItem = (itemId: number) => ownedIdsBefore !== undefined && !ownedIdsBefore.has(`${itemId}`);

/** Whether an item is the player's best weapon or armor, but another one is still being worn. */
export function isBetterGear(itemId: number) {
  const gear = getFeature("gamedata_equip");
  return (
    (gear.canEquipBetterWeapon() && gear.getMaxWeapon() === itemId) ||
    (gear.canEquipBetterArmor() && gear.getMaxArmor() === itemId) ||
    false
  );
}
