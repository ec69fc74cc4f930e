import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import type { GameGoods } from "#scripts/entity/roster_records";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { WornGoods } from "./worn_goods";

export const MaxPartnerPos = 5;

/** Pets. Active ones fight beside the gloops, and all of them raise the attack. */
export class GameDataPartnerClass extends WornGoods {
  constructor() {
    super({
      slotCount: MaxPartnerPos,
      lockKey: SystemTargetType.PARTNER_POS,
      notWornText: "i18n_1154",
      choosingEvent: GameEventType.SELECT_PARTNER_ITEM,
    });
  }

  override init() {
    super.init();
    const notifySlots = () => Notifier.trigger(GameEventType.PARTNER_EQUIP_RED);
    for (const field of ["Partners", "BattleRecord"] as const)
      register_handler("GamePartnerManager", field, () => {
        Notifier.trigger(GameEventType.GAME_DATA_GOODS);
        notifySlots();
      });
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, notifySlots, this);
  }

  override get allIds() {
    return ConfigLoad.PartnerData.getAllID();
  }

  override get ownedItems() {
    return this.getBagManager().Partners;
  }

  override get worn() {
    return this.getBagManager().BattleRecord;
  }

  override getBagManager() {
    return GameDataPlayer.getGamePlayer().PartnerManager;
  }

  override getInfoById(itemId: number) {
    return ConfigLoad.PartnerData.getOne(itemId);
  }

  override isBagUpgradeGoods() {
    return this.isPartnerUnlock() && super.isBagUpgradeGoods();
  }

  /** Upgrades a pet, or all pets if `itemId` is 0. */
  override upgradeItem(itemId: number) {
    return sendRequestOnce("PartnerUpgrade", { ItemId: itemId });
  }

  getAllPartner() {
    return this.allIds;
  }

  getBagAllPartners() {
    return this.ownedItems;
  }

  getWearPartners() {
    return this.worn;
  }

  hasWornPartner() {
    return this.isAnyWorn;
  }

  isPartnerUnlock() {
    return SystemLock.isUnlock(SystemTargetType.PARTNER_ICON);
  }

  isPartnerPosUnlock(slot: number) {
    return this.isSlotUnlock(slot);
  }

  isEquipPartnerRed() {
    return this.isPartnerUnlock() && this.hasFreeSlot;
  }

  partnerWear(slot: number) {
    this.wearSelectedItem(slot);
  }

  /** Returns the pet's attack, which is a multiple of the player's, and its attack speed. */
  getPartnerAttack(itemId: number, level: number) {
    const { PetAttackA = 0, PetAttackB = 0, PetAttackSpeed = 0 } = this.getInfoById(itemId) ?? {};
    const attack = GameDataPlayer.getGamePlayerPropValue("AttackProp");
    return { Attack: (PetAttackA * (level - 1) + PetAttackB) * attack, AttackSpeed: PetAttackSpeed };
  }

  /** The kinds that the pet belongs to. Some skills depend on the number of active pets of a kind. */
  getPartnerType(itemId: number): readonly number[] {
    return this.getInfoById(itemId)?.Label ?? [];
  }

  getPartnerByType(type: number) {
    return this.allIds.filter((id) => this.getPartnerType(id).includes(type));
  }

  /** Highest ID among the player's pets; 0 without any. */
  getMaxPartner() {
    return this.highestOwnedId;
  }

  protected override getStrength({ ID, Level }: GameGoods) {
    return this.getPartnerAttack(ID, Level).Attack;
  }

  protected override requestWear(ItemId: number, Position: number) {
    return sendRequest("PartnerWear", { ItemId, Position });
  }

  protected override requestWearAll(ItemIds: number[]) {
    void sendRequest("PartnerWearMulti", { ItemIds });
  }
}

export const GameDataPartner = new GameDataPartnerClass();

bus.setModule("gamedata_partner", GameDataPartner);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_partner: GameDataPartnerClass;
  }
}
