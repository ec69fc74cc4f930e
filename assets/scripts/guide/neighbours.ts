import { neighbour } from "#scripts/client_core/business";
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

export const gamePlayer = () => neighbour<{ getGamePlayer(): GamePlayer }>("GameDataPlayer")?.getGamePlayer();
export const gear = () => neighbour<Gear>("gamedata_equip");
export const skills = () => neighbour<Skills>("gamedata_skill");
export const partners = () => neighbour<Partners>("gamedata_partner");
export const relics = () => neighbour<Relics>("gamedata_remains");
export const research = () => neighbour<Research>("gamedata_research");
export const mine = () => neighbour<Mine>("mine_utils");
export const dungeons = () =>
  neighbour<{ getDungeonLvById(id: number): number | undefined }>("DungeonListData");
export const arena = () => neighbour<{ isCanOpenWindow(): boolean }>("pvp_data");
export const territory = () => neighbour<Territory>("TerritoryManager");
export const farm = () => neighbour<Farm>("GameDataFarm");
export const lineups = () => neighbour<Lineups>("gamedata_lineup");
