import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import type { GameGoods } from "#scripts/entity/roster_records";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GoodsManager, type OwnBonus } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

const { weapon, armor } = Const.EquipType;
const { WEAPON_POS, ARMOR_POS } = SystemTargetType;

/** Developer items, which players never see. */
const DEVELOPER_ITEM_IDS: readonly number[] = [12000001, 12000002];

const removeDeveloperItems = (ids: readonly number[]) =>
  DEBUG_MODEL ? ids : ids.filter((id) => !DEVELOPER_ITEM_IDS.includes(id));

/**
 * Whether the slot for weapons or for armor is unlocked. Items for a locked slot get no badge, because the
 * player can't use them.
 */
const isSlotOpen = (type: number) => SystemLock.isUnlock(type === weapon.type ? WEAPON_POS : ARMOR_POS);

/** Weapons and armor. The player wears one of each. All owned pieces give a small bonus, too. */
export class GameDataEquipClass extends GoodsManager {
  private lastItem: number[] = [];
  private openSlots = 0;

  override init() {
    super.init();
    const notify = () => Notifier.trigger(GameEventType.GAME_DATA_GOODS);
    register_handler("GameEquipManager", "Equips", notify);
    const onUnlock = () => {
      const openSlots = [weapon, armor].filter(({ type }) => isSlotOpen(type)).length;
      if (openSlots === this.openSlots) return;
      this.openSlots = openSlots;
      notify();
    };
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, onUnlock, this);
    for (const field of ["WeaponPos", "ArmorPos"] as const)
      register_handler("GameEquipManager", field, () => {
        notify();
        Notifier.trigger(GameEventType.GAME_DATA_EQUIP);
      });
  }

  // Methods that all kinds of items share

  override getBagManager() {
    return GameDataPlayer.getGamePlayer().EquipManager;
  }

  override getInfoById(itemId: number) {
    return ConfigLoad.EquipmentConfigData.getOne(itemId);
  }

  override getBagInfoById(itemId: number) {
    return this.getBagManager().Equips.get(itemId);
  }

  override isBattleById(itemId: number) {
    return itemId === this.getEquipWeapon() || itemId === this.getEquipArmor();
  }

  override getLastItems() {
    if (this.lastItem.length === 0) this.initLastItem();
    return this.lastItem;
  }

  override initLastItem() {
    this.lastItem.push(
      ...[this.getAllWeapon().at(-1), this.getAllArmor().at(-1)].filter((id) => id !== undefined),
    );
  }

  override isBagUpgradeGoods(type: number) {
    return isSlotOpen(type) && this.getOwnedGoods(type).some((piece) => this.isGoodsCanUpgrade(piece));
  }

  /** Upgrades an item, or all items of this type if `itemId` is 0. */
  override upgradeItem(itemId: number, type: number) {
    return sendRequestOnce("EquipUpgrade", { ItemId: itemId, itemDetailType: type });
  }

  // Pieces

  getAllWeapon() {
    return removeDeveloperItems(ConfigLoad.ItemConfigData.getAllWeapon());
  }

  getAllArmor() {
    return removeDeveloperItems(ConfigLoad.ItemConfigData.getAllArmor());
  }

  getAllBagWeapon() {
    return this.filterOwnedGoods(this.getAllWeapon());
  }

  getAllBagArmor() {
    return this.filterOwnedGoods(this.getAllArmor());
  }

  getEquipItemType(itemId: number) {
    return ConfigLoad.ItemConfigData.getAllWeapon().includes(itemId) ? weapon : armor;
  }

  getEquipWeapon() {
    return this.getBagManager().WeaponPos;
  }

  getEquipArmor() {
    return this.getBagManager().ArmorPos;
  }

  equipWear(itemId: number, type: number) {
    return sendRequest("EquipWear", { ItemId: itemId, Position: type });
  }

  // Bonuses

  /** Total bonus of all pieces of this type that the player owns. */
  getAllOwnAdd(type: number) {
    return this.getOwnedGoods(type).reduce(
      (sum, { ID, Level }) => sum + this.getOwnAddById(ID, Level).add,
      0,
    );
  }

  /** Bonus for wearing the piece. */
  getEquipAddById(itemId: number, level: number): OwnBonus {
    const bonus = this.getInfoById(itemId)?.TakeAttribute;
    if (bonus) return this.calAddByLevel(level, bonus);
    Log.e("[GameDataEquip]", `no bonus for wearing ${itemId}`);
    return { add: 0 };
  }

  /** ID of the piece with the highest bonus, the first one among equals; 0 if there is none. */
  getMaxAddEquip(pieces: readonly GameGoods[]) {
    let bestItem = { id: 0, add: Number.NEGATIVE_INFINITY };
    for (const { ID: id, Level } of pieces) {
      const { add } = this.getEquipAddById(id, Level);
      if (add > bestItem.add) bestItem = { id, add };
    }
    return bestItem.id;
  }

  getMaxWeapon() {
    return this.getMaxAddEquip(this.getAllBagWeapon());
  }

  getMaxArmor() {
    return this.getMaxAddEquip(this.getAllBagArmor());
  }

  canEquipBetterWeapon() {
    return isSlotOpen(weapon.type) && ![0, this.getEquipWeapon()].includes(this.getMaxWeapon());
  }

  canEquipBetterArmor() {
    return isSlotOpen(armor.type) && ![0, this.getEquipArmor()].includes(this.getMaxArmor());
  }

  private getOwnedGoods(type: number) {
    return type === weapon.type ? this.getAllBagWeapon() : this.getAllBagArmor();
  }

  private filterOwnedGoods(ids: readonly number[]): GameGoods[] {
    return this.getBagManager()
      .Equips.values()
      .filter(({ ID }) => ids.includes(ID));
  }
}

export const GameDataEquip = new GameDataEquipClass();

bus.setModule("gamedata_equip", GameDataEquip);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_equip: GameDataEquipClass;
  }
}
