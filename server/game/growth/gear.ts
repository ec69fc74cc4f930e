import type { GamePlayer } from "#scripts/entity/game_player";
import { EquipType } from "#scripts/game_data/tables/item_config_data";
import { type Bonus, parseBonuses } from "../bonus";
import type { Handlers } from "../handler";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { raiseLevels } from "./gear_levels";
import { fillSlots, type GearSlots, wear } from "./gear_slots";

/**
 * Returns the bonuses from all owned gear, skills and pets, and additional ones from the worn weapon and
 * armor.
 */
export function bonuses({ EquipManager, SkillManager, PartnerManager }: GamePlayer): Bonus[] {
  const { Equips, WeaponPos, ArmorPos } = EquipManager;
  const wornPieces = [WeaponPos, ArmorPos].flatMap((id) => Equips.get(id) ?? []);
  return [
    ...Equips.values().flatMap((piece) =>
      parseBonuses(tables.EquipmentConfigData.getField(piece.ID, "OwnAttribute") ?? "", piece.Level),
    ),
    ...wornPieces.flatMap((piece) =>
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

const getBookSlots = (record: GamePlayer): GearSlots => {
  const { Skills, WearSkillRecord } = record.SkillManager;
  return { record, owned: Skills, worn: WearSkillRecord, unlockKeyPrefix: "SkillPos:" };
};

const getPetSlots = (record: GamePlayer): GearSlots => {
  const { Partners, BattleRecord } = record.PartnerManager;
  return { record, owned: Partners, worn: BattleRecord, unlockKeyPrefix: "PartnerPos:" };
};

/** Field in the record for the worn piece, by type. The field's name is also the unlock key. */
const slotFieldByType = { [EquipType.weapon]: "WeaponPos", [EquipType.armor]: "ArmorPos" } as const;

function getPieceIds(type: number) {
  const { ItemConfigData } = tables;
  if (type === EquipType.weapon) return ItemConfigData.getAllWeapon();
  if (type === EquipType.armor) return ItemConfigData.getAllArmor();
  throw new RequestError(Code.IllegalParameter);
}

export const handlers: Handlers = {
  EquipWear({ record }, { ItemId, Position }) {
    const id = requireInteger(ItemId);
    const type = requireInteger(Position);
    const isOwned = getPieceIds(type).includes(id) && record.EquipManager.Equips.get(id);
    if (!isOwned) throw new RequestError(Code.IllegalParameter);
    const slotField = slotFieldByType[type as EquipType];
    if (!isUnlocked(record, slotField)) throw new RequestError(Code.Locked);
    record.EquipManager[slotField] = id;
  },

  EquipUpgrade({ record }, { ItemId, itemDetailType }) {
    const { EquipmentConfigData } = tables;
    // Requests by developers may leave out the type, which then means both.
    const pieces =
      itemDetailType === undefined
        ? [...getPieceIds(EquipType.weapon), ...getPieceIds(EquipType.armor)]
        : getPieceIds(requireInteger(itemDetailType));
    return raiseLevels(record, record.EquipManager.Equips, EquipmentConfigData, ItemId, pieces);
  },

  SkillWear: ({ record }, { ItemId, Position }) => wear(getBookSlots(record), ItemId, Position),
  SkillWearMulti: ({ record }, { ItemIds }) => fillSlots(getBookSlots(record), ItemIds),

  SkillUpgrade({ record }, { ItemId }) {
    const { SkillConfigData } = tables;
    return raiseLevels(
      record,
      record.SkillManager.Skills,
      SkillConfigData,
      ItemId,
      SkillConfigData.getAllID(),
    );
  },

  PartnerWear: ({ record }, { ItemId, Position }) => wear(getPetSlots(record), ItemId, Position),
  PartnerWearMulti: ({ record }, { ItemIds }) => fillSlots(getPetSlots(record), ItemIds),

  PartnerUpgrade({ record }, { ItemId }) {
    const { PartnerData } = tables;
    return raiseLevels(record, record.PartnerManager.Partners, PartnerData, ItemId, PartnerData.getAllID());
  },
};
