import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { parseItems } from "#scripts/game_data/tables/items";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { roundBonus, WingCatalog } from "./wing_catalog";

/** The player's wings, and the gloops that wear them. */
export class OwnedWings extends WingCatalog {
  get WingsManager() {
    return GameDataPlayer.getGamePlayer().WingsManager;
  }

  override initData() {
    super.initData();
    this.sortData();
  }

  // Wings

  override getBagInfoById(group: number) {
    return this.WingsManager.Wings.get(group);
  }

  /** Level of a wing; 0 while it is locked. */
  getWingLevel(group: number) {
    return this.getBagInfoById(group)?.Level ?? 0;
  }

  isHaveItem(group: number) {
    return this.getWingLevel(group) > 0;
  }

  /** Returns the ID of the table row for a level, by default the level of the player's wing. */
  getIdByGroupId(group: number, level = this.getWingLevel(group)) {
    return 100 * group + level;
  }

  private getOwnedWings() {
    return Object.values(this.wingsData)
      .flat()
      .filter((group) => this.isHaveItem(group));
  }

  getOwnCnt() {
    return this.getOwnedWings().length;
  }

  getOwnCntByQuality(quality: number) {
    return this.getAllOwnWingData()[quality]?.length ?? 0;
  }

  /** The player's wings by quality. Qualities without any are missing. */
  getAllOwnWingData() {
    const byQuality: Record<number, number[]> = {};
    for (const group of this.getOwnedWings()) {
      const quality = this.getWingQuality(group);
      byQuality[quality] ??= [];
      byQuality[quality].push(group);
    }
    return byQuality;
  }

  /** Sum of the bonuses of all the player's wings, in percent by property. */
  getOwnAllProperties() {
    const sums: Record<string, number> = {};
    for (const group of this.getOwnedWings()) {
      for (const { prop, add } of this.getOwnAdd(this.getIdByGroupId(group)))
        sums[prop] = roundBonus((sums[prop] ?? 0) + add);
    }
    return sums;
  }

  /**
   * Sorts the wings of each quality: worn ones first, then by level. Locked wings come last, those with the
   * most fragments first.
   */
  sortData() {
    const { WingToGloop } = this.WingsManager;
    const isWorn = (group: number) => Number((WingToGloop.get(group) ?? 0) > 0);
    const countFragments = (group: number) =>
      GameDataPlayer.getItemCount(this.getWingCfg(100 * group)?.DebrisID ?? 0);
    const compare = (a: number, b: number) => {
      const levelA = this.getWingLevel(a);
      const levelB = this.getWingLevel(b);
      if (levelA > 0 && levelB > 0) return isWorn(b) - isWorn(a) || levelB - levelA || a - b;
      if (levelA === 0 && levelB === 0) return countFragments(b) - countFragments(a) || a - b;
      return levelB - levelA;
    };
    for (const groups of Object.values(this.wingsData)) groups.sort(compare);
  }

  /** Whether any wing can be unlocked or upgraded. */
  isUnlockOrUpgrade() {
    const all = Object.values(this.wingsData).flat();
    return all.some((group) => {
      if (this.getWingLevel(group) >= this.getMaxLvl(group)) return false;
      const row = this.getWingCfg(this.getIdByGroupId(group));
      return row !== undefined && GameDataPlayer.getItemCount(row.DebrisID) >= row.CostCount;
    });
  }

  /** Whether the page of the normal wings needs a badge. While the page is locked, it has none. */
  isJuniorRed() {
    return SystemLock.isUnlock(SystemTargetType.Wing) && this.isUnlockOrUpgrade();
  }

  // Senior wings

  /** Number of a senior wing's stars; 0 while it is locked, even if the player has fragments of it. */
  getSeniorWingLevel(seniorGroup: number) {
    return this.WingsManager.SeniorWings.get(seniorGroup)?.Level ?? 0;
  }

  /**
   * Returns the ID of the table row for a number of stars. By default that of the player's senior wing, or 1
   * if it is locked.
   */
  getIdBySeniorGroupId(seniorGroup: number, star = this.getSeniorWingLevel(seniorGroup) || 1) {
    return 100 * seniorGroup + star;
  }

  getSeniorCfgByGroupId(seniorGroup: number, star?: number) {
    return this.getSeniorWingCfg(this.getIdBySeniorGroupId(seniorGroup, star));
  }

  getSeniorSpinPath(seniorGroup: number) {
    return seniorGroup ? this.getSeniorSpinPathByWingSeniorId(this.getIdBySeniorGroupId(seniorGroup)) : "";
  }

  /** The senior wing that is attached to this wing. */
  getSernorByWingGroupId(group: number): number | undefined {
    return this.WingsManager.WingToSeniorWing.get(group) || undefined;
  }

  /** The wing to which this senior wing is attached. */
  getWingBySeniorGroupId(seniorGroup: number): number | undefined {
    return this.WingsManager.SeniorWingToWing.get(seniorGroup) || undefined;
  }

  /**
   * Returns all senior wings. Those that the player owns or has fragments of come first, then by quality and
   * stars.
   */
  getWingSeniorSortList(): number[] {
    const getStar = (id: number) => this.getSeniorWingLevel(id);
    const isHeld = (id: number) => getStar(id) > 0 || (this.WingsManager.SeniorWings.get(id)?.Count ?? 0) > 0;
    return [...this.seniorWingGroupIds].sort(
      (a, b) =>
        Number(isHeld(b)) - Number(isHeld(a)) ||
        this.getWingQuality(b) - this.getWingQuality(a) ||
        getStar(b) - getStar(a),
    );
  }

  /**
   * Returns the table row of the next star. For a locked senior wing, that is the first star. Undefined if
   * there is none.
   */
  getNextSeniorRow(seniorGroup: number) {
    const id = this.getIdBySeniorGroupId(seniorGroup, this.getSeniorWingLevel(seniorGroup) + 1);
    return ConfigLoad.SeniorWingConfigData.getOne(id);
  }

  /** Whether there is a next star that the player can pay for. */
  canGainStar(seniorGroup: number) {
    const [cost] = parseItems(this.getNextSeniorRow(seniorGroup)?.UpgradeItem ?? "");
    return cost !== undefined && GameDataPlayer.getItemCount(cost.itemId) >= cost.count;
  }

  /** Whether the player can pay for the next star of any senior wing. False while senior wings are locked. */
  isSeniorRed() {
    if (!SystemLock.isUnlock(SystemTargetType.SeniorWing)) return false;
    return this.seniorWingGroupIds.some((group) => this.canGainStar(group));
  }
}
