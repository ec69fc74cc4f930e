import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GoodsManager } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { PersonalRemains } from "./personal_remains";

const EMPTY_BONUSES = [
  { prop: "AttackProp", add: 0 },
  { prop: "HpProp", add: 0 },
];

/**
 * Relics. The player finds one at a time and wears one of each type. All owned relics raise attack and
 * health.
 */
export class GameDataRemainsClass extends GoodsManager {
  readonly typeCount = 7;
  /** Number of relics per type. */
  readonly everyCount = 4;
  private readonly idsByType = new Map<number, readonly number[]>();

  override init() {
    super.init();
    const notify = () => {
      Notifier.trigger(GameEventType.GAME_DATA_GOODS);
      Notifier.trigger(GameEventType.GAME_DATA_REMAINS);
    };
    register_handler("GameRemainsManager", "Remains", notify);
    register_handler("GameRemainsManager", "BattleRecord", (_record, type, before, now) => {
      notify();
      Notifier.trigger(GameEventType.GAME_DATA_REMAINS_RECORDE, Number(type), before, now);
      this.checkBadges();
    });
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.checkBadges, this);
  }

  private checkBadges() {
    RedDotSystem.getInstance().checkRemains();
  }

  // Owned relics

  override getBagManager() {
    return GameDataPlayer.getGamePlayer().RemainsManager;
  }

  getBagAllRemains() {
    return this.getBagManager().Remains;
  }

  override getBagInfoById(id: number) {
    return this.getBagAllRemains().get(id);
  }

  hasRemainsCount() {
    return this.getBagAllRemains().size;
  }

  getBattleRecord() {
    return this.getBagManager().BattleRecord;
  }

  getBattleByIndex(type: number) {
    return this.getBattleRecord().get(type) as number | undefined;
  }

  override isBattleById(id: number) {
    return this.getBattleRecord().has(id);
  }

  /** The worn relic of a type, or else the first owned one, or else the first of all. */
  getShownRelic(type: number) {
    const relics = this.getRemainsByType(type);
    return this.getBattleByIndex(type) || (relics.find((id) => this.getBagInfoById(id)) ?? relics[0]);
  }

  // All relics

  getAllRemains() {
    return ConfigLoad.RemainsConfigData.getAll();
  }

  override getInfoById(id: number) {
    return ConfigLoad.RemainsConfigData.getOne(id);
  }

  getAllRemainsByType(): ReadonlyMap<number, readonly number[]> {
    if (this.idsByType.size === 0)
      for (const { ID, MainType } of Object.values(this.getAllRemains()))
        this.idsByType.set(MainType, [...(this.idsByType.get(MainType) ?? []), ID]);
    return this.idsByType;
  }

  getRemainsByType(type: number) {
    return this.getAllRemainsByType().get(type) ?? [];
  }

  /** The relic at an index within its type. */
  getInfoByIndex(type: number, index: number) {
    return this.getInfoById(this.getRemainsByType(type)[index]);
  }

  // Costs

  /** Bonuses of a relic type at a level, and the cost of the next level. */
  getCostInfo(type: number, level: number) {
    return ConfigLoad.RemainsUPData.getOne(10_000 * type + level);
  }

  override getMaxLevel() {
    return Math.floor(Object.keys(ConfigLoad.RemainsUPData.getAll()).length / this.typeCount);
  }

  /**
   * Returns the table row for finding the player's nth relic, by default the next one; undefined after the
   * last one.
   */
  getDrawInfo(relicNumber = this.hasRemainsCount() + 1) {
    return ConfigLoad.RemainsDrawData.getOne(relicNumber);
  }

  getDrawCostItem() {
    return this.getDrawInfo(1)?.Consume[0] ?? 0;
  }

  remainWear(id: number) {
    void sendRequestOnce("ReaminsWear", { ItemId: id });
  }

  /** Raises the relic by `count` levels. */
  override upgradeItem(id: number, count: number) {
    void sendRequestOnce("RemainsUpgrade", { ItemId: id, Count: count });
  }

  // Bonuses

  /** Reads a bonus such as "AttackProp:40.1%:0". */
  getAddAndProp(text: string) {
    const [prop, percent = ""] = text.split(":");
    return { prop, add: Number.parseFloat(percent) || 0 };
  }

  /** Returns the bonuses for owning a relic at a level, in percent: attack, then health. */
  getOwnAddByRemains(id: number, level: number) {
    const relic = this.getInfoById(id);
    if (!relic) return EMPTY_BONUSES;
    const row = this.getCostInfo(relic.MainType, level);
    if (row) return [row.OwnATK, row.OwnHP].map((text) => this.getAddAndProp(text));
    Log.e("[GameDataRemains]", `relic ${id} has no level ${level}`);
    return EMPTY_BONUSES;
  }

  getAllOwnAdd() {
    const bonuses = this.getBagAllRemains()
      .values()
      .map(({ ID, Level }) => this.getOwnAddByRemains(ID, Level));
    return EMPTY_BONUSES.map(({ prop }, index) => ({
      prop,
      add: bonuses.reduce((sum, bonus) => sum + bonus[index].add, 0),
    }));
  }

  // Badges

  isHasNotObtainedRemains() {
    return PersonalRemains.getUnlockIds().some((type) =>
      this.getRemainsByType(type).some((id) => !this.getBagInfoById(id)),
    );
  }

  isRed() {
    // No badge before the page of the relics unlocks, although the mine drops the material long before.
    if (!SystemLock.isUnlock(SystemTargetType.REMAINS)) return false;
    const drawInfo = this.getDrawInfo();
    if (!drawInfo || !this.isHasNotObtainedRemains()) return false;
    const [itemId, cost] = drawInfo.Consume;
    return GameDataPlayer.getItemCount(itemId) >= cost;
  }

  isIndexCanEquip(type: number) {
    if (!PersonalRemains.isIdUnlock(type) || this.getBattleByIndex(type)) return false;
    return this.getRemainsByType(type).some((id) => this.getBagInfoById(id));
  }

  ishaveCanEquipIndex() {
    return [...this.getAllRemainsByType().keys()].some((type) => this.isIndexCanEquip(type));
  }
}

export const GameDataRemains = new GameDataRemainsClass();

bus.setModule("gamedata_remains", GameDataRemains);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_remains: GameDataRemainsClass;
  }
}
