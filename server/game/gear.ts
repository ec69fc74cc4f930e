import type { GamePlayer } from "#scripts/entity/game_player";
import { type Bonus, parseBonuses } from "./bonus";
import { tables } from "./tables";

/** Every piece helps that the player owns, and the worn weapon and armour help once more. */
export function bonuses({ EquipManager, SkillManager, PartnerManager }: GamePlayer): Bonus[] {
  const { Equips, WeaponPos, ArmorPos } = EquipManager;
  const worn = [WeaponPos, ArmorPos].flatMap((id) => Equips.get(id) ?? []);
  return [
    ...Equips.values().flatMap((piece) =>
      parseBonuses(tables.EquipmentConfigData.getField(piece.ID, "OwnAttribute") ?? "", piece.Level),
    ),
    ...worn.flatMap((piece) =>
      parseBonuses(tables.EquipmentConfigData.getField(piece.ID, "TakeAttribute") ?? "", piece.Level),
    ),
    ...SkillManager.Skills.values().flatMap((book) =>
      parseBonuses(tables.SkillConfigData.getField(book.ID, "OwnAttribute") ?? "", book.Level),
    ),
    ...PartnerManager.Partners.values().flatMap((pet) =>
      parseBonuses(tables.PartnerData.getField(pet.ID, "OwnAttribute") ?? "", pet.Level),
    ),
  ];
}
