import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { GameMap, GameObjectMap } from "#scripts/entity/game_map";
import type { GameGoods } from "#scripts/entity/roster_records";
import { GoodsManager } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/definitions/global_functions";

/** Players who have reached this stage get no more badges for stronger skill books and pets. */
const NO_BADGE_STAGE_ID = 220610105;

interface WearingRules {
  /** Number of slots. The first one is slot 1. */
  slotCount: number;
  /** Start of the keys that unlock the slots. The slot's number follows. */
  lockKey: string;
  /** Message for a player who tries to take off an item that isn't worn. */
  notWornText: string;
  /**
   * Triggered with true when the player has to choose a slot, and with false when they have chosen or
   * canceled.
   */
  choosingEvent: EventName<[choosing: boolean]>;
}

/** Items that the player wears in numbered slots: skill books and pets. */
export abstract class WornGoods extends GoodsManager {
  /** The item for which the player is choosing a slot. */
  selectID: number | null = null;
  /**
   * Items that the player has asked to wear, by slot. Until the server responds, further taps can't use the
   * same item or slot.
   */
  private readonly requestedItems = new Map<number, number>();
  private lastItem: number[] = [];

  protected constructor(private readonly rules: WearingRules) {
    super();
  }

  /** All items of this kind, in table order. */
  abstract get allIds(): number[];
  abstract get ownedItems(): GameObjectMap<GameGoods>;
  /** Items by slot. A slot that is missing or holds 0 is empty. */
  abstract get worn(): GameMap;
  /** Strength of an item in a fight. The strongest items are worn first. */
  protected abstract getStrength(item: GameGoods): number;
  /** Requests to wear an item in a slot. Item 0 empties the slot. */
  protected abstract requestWear(itemId: number, slot: number): Promise<unknown>;
  protected abstract requestWearAll(itemIds: number[]): void;

  // Methods that all kinds of items share

  override getBagInfoById(itemId: number) {
    return this.ownedItems.get(itemId);
  }

  override isBattleById(itemId: number) {
    return this.worn.has(itemId);
  }

  override getLastItems() {
    if (this.lastItem.length === 0) this.initLastItem();
    return this.lastItem;
  }

  override initLastItem() {
    this.lastItem.push(...this.allIds.slice(-1));
  }

  override isBagUpgradeGoods() {
    return this.ownedItems.values().some((item) => this.isGoodsCanUpgrade(item));
  }

  /**
   * Puts an item into the first free slot. If there is none, the player chooses which item it replaces. If no
   * slot is unlocked yet, shows how to unlock the first one.
   */
  override selectItemEquip(itemId: number) {
    if (this.isRequested(itemId)) return;
    this.selectID = itemId;
    const open = this.usableSlots;
    if (open.length === 0) return GF.showTip(this.getLockDes(1));
    const free = open.find((slot) => !this.worn.get(slot) && !this.requestedItems.has(slot));
    if (free) this.wearSelectedItem(free);
    else Notifier.trigger(this.rules.choosingEvent, true);
  }

  override unloadItem(itemId: number) {
    const slot = this.getBattleIdIndex(itemId);
    if (slot < 0) GF.showTip(this.rules.notWornText);
    else void this.requestWear(0, slot);
  }

  // Slots

  getBattleIdIndex(itemId: number) {
    return Number(this.worn.keys().find((slot) => this.worn.get(slot) === itemId) ?? -1);
  }

  isSlotUnlock(slot: number) {
    return SystemLock.isUnlock(this.rules.lockKey + slot);
  }

  getLockDes(slot: number) {
    return SystemLock.getDesc(this.rules.lockKey + slot);
  }

  wearSelectedItem(slot: number) {
    void this.wear(this.selectID ?? 0, slot);
    this.stopChoosing();
  }

  /** Fills a slot with the best item that isn't worn yet. Returns false if there is none. */
  wearBestItem(slot: number) {
    if (this.requestedItems.has(slot)) return true;
    const best = this.getOneKeyWear(0).find((id) => !this.isBattleById(id) && !this.isRequested(id));
    if (best) void this.wear(best, slot);
    return best !== undefined;
  }

  private isRequested(itemId: number) {
    return [...this.requestedItems.values()].includes(itemId);
  }

  private async wear(itemId: number, slot: number) {
    this.requestedItems.set(slot, itemId);
    await this.requestWear(itemId, slot);
    this.requestedItems.delete(slot);
  }

  stopChoosing() {
    this.selectID = null;
    Notifier.trigger(this.rules.choosingEvent, false);
  }

  protected get isAnyWorn() {
    return this.worn.values().some(Boolean);
  }

  /** Whether an unlocked slot is empty, even if it comes after a locked one. */
  protected get hasFreeSlot() {
    return this.allSlots.some((slot) => this.isSlotUnlock(slot) && !this.worn.get(slot));
  }

  private get allSlots() {
    return Array.from({ length: this.rules.slotCount }, (_, index) => index + 1);
  }

  /** Slots that can be used: all before the first locked one. */
  private get usableSlots() {
    const locked = this.allSlots.findIndex((slot) => !this.isSlotUnlock(slot));
    return locked < 0 ? this.allSlots : this.allSlots.slice(0, locked);
  }

  // All slots

  getAllOwnAdd() {
    return this.ownedItems
      .values()
      .reduce((sum, { ID, Level }) => sum + this.getOwnAddById(ID, Level).add, 0);
  }

  /**
   * Returns the IDs of the `count` strongest items, or one for each slot if `count` is 0. Among equals, the
   * first in the bag wins.
   */
  getOneKeyWear(count: number) {
    return this.ownedItems
      .values()
      .map((item) => ({ id: item.ID, strength: this.getStrength(item) }))
      .sort((a, b) => b.strength - a.strength)
      .slice(0, count || this.rules.slotCount)
      .map(({ id }) => id);
  }

  /**
   * Whether there are stronger items than those that the player wears. Also true if a slot is empty, even
   * without an item for it.
   */
  canOneKeyWear() {
    const open = this.usableSlots.length;
    const best = this.getOneKeyWear(open);
    const worn = this.worn.values();
    return this.usableSlots.some((_, index) => !best.includes(worn[index] ?? 0));
  }

  isOneKeyRed() {
    return GameDataPlayer.getGamePlayer().MaxProgress < NO_BADGE_STAGE_ID && this.canOneKeyWear();
  }

  partnerOneKeyWear() {
    this.requestWearAll(this.getOneKeyWear(this.usableSlots.length));
  }

  protected get highestOwnedId() {
    return Math.max(0, ...this.ownedItems.keys().map(Number));
  }
}
