import { bus } from "#scripts/client_core/business";
import type { GamePlayer } from "#scripts/entity/game_player";

/*
 * What the tutorial asks of features. Each is looked up when it is needed; without it the condition does not hold.
 */

type Bag = { readonly size: number };

interface Gear {
  getEquipWeapon(): number;
  getEquipArmor(): number;
  getAllBagWeapon(): ArrayLike<unknown>;
  getAllBagArmor(): ArrayLike<unknown>;
  /** 1: weapons, 2: armor. */
  isBagUpgradeGoods(sort: number): boolean;
}

interface Skills {
  getBagAllSkills(): Bag;
  getWearSkills(): { get(slot: number): unknown };
  hasWornSkill(): boolean;
  isBagUpgradeGoods(): boolean;
  canOneKeyWear(): boolean;
}

interface Partners {
  getBagAllPartners(): Bag;
  hasWornPartner(): boolean;
  canOneKeyWear(): boolean;
}

interface Relics {
  hasRemainsCount(): number;
  getBattleByIndex(index: number): unknown;
  typeCount: number;
}

interface Research {
  getTechCircleState(id: number): number;
  hasResearched(): boolean;
}

interface Mine {
  getMineItemByPosition(x: number, depth: number): object | undefined;
  /** Dug out. */
  isBlankType(cell: object): boolean;
}

interface Territory {
  bOpenFunc(): boolean;
  isPlanting(): boolean;
}

interface Farm {
  /** The seeds of a kind that the player holds. */
  getSeedList(kind: number): ArrayLike<unknown>;
  autoSelectSeed?(): void;
  clearSelectSeed?(): void;
}

interface Lineups {
  getSlotCount(): number;
  getLineByType(type: number): ArrayLike<number | undefined>;
}

const manager = <Manager>(name: string) => bus.getModule(name as never, false) as Manager | undefined;

export const gamePlayer = () => manager<{ getGamePlayer(): GamePlayer }>("GameDataPlayer")?.getGamePlayer();
export const gear = () => manager<Gear>("gamedata_equip");
export const skills = () => manager<Skills>("gamedata_skill");
export const partners = () => manager<Partners>("gamedata_partner");
export const relics = () => manager<Relics>("gamedata_remains");
export const research = () => manager<Research>("gamedata_research");
export const mine = () => manager<Mine>("mine_utils");
export const dungeons = () =>
  manager<{ getDungeonLvById(id: number): number | undefined }>("DungeonListData");
export const arena = () => manager<{ isCanOpenWindow(): boolean }>("pvp_data");
export const territory = () => manager<Territory>("TerritoryManager");
export const farm = () => manager<Farm>("GameDataFarm");
export const lineups = () => manager<Lineups>("gamedata_lineup");
