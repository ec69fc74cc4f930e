import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import type { GloopUnit, Unit } from "#scripts/entity/collection_records";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { formatPropertyValue } from "#scripts/global/definitions/format_property_value";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { Util } from "#scripts/global/definitions/util";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** Types of items in the collection book. */
export enum HandbookType {
  equip = "equip",
  skill = "skill",
  partner = "partner",
  wing = "wing",
}

/** A set of items that makes the player stronger. */
export type CollectionUnit = TableRow<"CollectionConfigData">;
/** A set of gloops that makes the player stronger. */
export type Bond = TableRow<"FettersConfigData">;

const recordFieldByType = {
  [HandbookType.equip]: "EquipUnits",
  [HandbookType.skill]: "SkillUnits",
  [HandbookType.partner]: "PartnerUnits",
  [HandbookType.wing]: "WingUnits",
} as const;

const isOpen = (key: string) => !key || SystemLock.isUnlock(key);

/**
 * Returns the name and total of a bonus that counts `times` times: "ATK" and "+4%" for "AttackProp:0.02:5"
 * and 2.
 */
function getBonus(text: string, times: number) {
  const [prop, value] = text.split(":");
  const name = GameDataConst.FightBaseProp[prop]?.name ?? prop;
  return { name, sum: `+${Util.formatNumber(100 * Number(value) * times)}%` };
}

/** The collection book, and the bonds between gloops. Both make the player permanently stronger. */
export class GameDataHandbookClass {
  init() {
    for (const map of Object.values(recordFieldByType))
      register_handler("GameCollectionManager", map, () =>
        Notifier.trigger(GameEventType.GAME_DATA_HANDBOOK),
      );
    register_handler("GamePlayer", "GuardMgr", () => Notifier.trigger(GameEventType.GAME_DATA_HANDBOOK));
    const notifyBonds = () => Notifier.trigger(GameEventType.GAME_DATA_HANDBOOK_ROLE);
    register_handler("GameCollectionManager", "GloopUnits", notifyBonds);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, notifyBonds, this);
    Notifier.listen(
      GameEventType.SYSTEM_UNLOCK,
      () => Notifier.trigger(GameEventType.HANDBOOK_RED_DOT),
      this,
    );
  }

  // The book

  getUnits(kind: string): CollectionUnit[] {
    return Object.values(ConfigLoad.CollectionConfigData.getAll()).filter(({ type }) => type === kind);
  }

  /** Whether the player can raise the level of any unit of this kind. */
  isBagUpgrade(kind: string) {
    if (!SystemLock.isUnlock(SystemTargetType.GUIDE_BOOK)) return false;
    return this.getUnits(kind).some(({ ID, Unlock }) => isOpen(Unlock) && this.canUpItem(ID) > 0);
  }

  /** The player's progress with a unit. Undefined before its first item. */
  getBagInfo(id: number): Unit | undefined {
    const kind = ConfigLoad.CollectionConfigData.getField(id, "type") as HandbookType | undefined;
    return kind && GameDataPlayer.getGamePlayer().CollectionMgr[recordFieldByType[kind]].get(id);
  }

  /** Whether the player has all items of the unit. */
  isItemUnlock(id: number) {
    const items = ConfigLoad.CollectionConfigData.getField(id, "unitItems") ?? [];
    const unit = this.getBagInfo(id);
    return unit !== undefined && items.every((item) => (unit.UnitItems.get(item)?.Level ?? 0) > 0);
  }

  /** Number of levels by which the unit can be raised now. */
  canUpItem(id: number) {
    const unit = this.getBagInfo(id);
    if (!unit || !this.isItemUnlock(id)) return 0;
    return Math.max(0, (unit.UnitLevelUp || 0) - (unit.UnitLevel || 0));
  }

  /** Bonus of the unit at a level, such as "ATK +20%". */
  getAddByID(id: number, level: number) {
    const { name, sum } = getBonus(ConfigLoad.CollectionConfigData.getField(id, "attribute") ?? "", level);
    return formatPropertyValue(name, sum);
  }

  /** Bonus of additional levels, such as "+4%". */
  dealAddNum(id: number, levels: number) {
    return getBonus(ConfigLoad.CollectionConfigData.getField(id, "attribute") ?? "", levels).sum;
  }

  upgradeItem(id: number) {
    const UnitType = ConfigLoad.CollectionConfigData.getField(id, "type");
    return sendRequestOnce("CollectionEnhance", { UnitType, UnitID: id });
  }

  // Bonds

  /** Whether bonds are unlocked. */
  get unlockRole() {
    return SystemLock.isUnlock(SystemTargetType.RoleFetters);
  }

  getBonds(): Bond[] {
    return Object.values(ConfigLoad.FettersConfigData.getAll()).filter(({ Unlock }) => isOpen(Unlock));
  }

  /** The player's progress with a bond. Undefined before its first gloop. */
  getBondInfo(id: number): GloopUnit | undefined {
    return GameDataPlayer.getGamePlayer().CollectionMgr.GloopUnits.get(id);
  }

  canUpBond(id: number) {
    const { CanToLevel = 0, CurLevel = 0 } = this.getBondInfo(id) ?? {};
    return CanToLevel > CurLevel;
  }

  /** Whether any bond can be raised. */
  isUnitsUpgrade() {
    return this.unlockRole && this.getBonds().some(({ ID }) => this.canUpBond(ID));
  }

  getBondAdd({ Attribute }: Bond, level: number) {
    const { name, sum } = getBonus(Attribute, level);
    return formatPropertyValue(name, sum);
  }

  upgradeBond(id: number) {
    return sendRequestOnce("GloopCollectionEnhance", { UnitID: id });
  }
}

export const GameDataHandbook = new GameDataHandbookClass();

bus.setModule("GameDataHandbook", GameDataHandbook);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataHandbook: typeof GameDataHandbook;
  }
}
