import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { sendRequest } from "#scripts/protocol/send_request";
import { RosterGloops } from "./roster_gloops";

export type ItemCost = readonly [itemId: number, count: number];

/** Levels and stars of the gloops. Stars raise the maximum level. */
export class RosterLevels extends RosterGloops {
  /**
   * Cost of each star, by gloop and star. Cached, because every card in the roster checks it again when the
   * player's items change.
   */
  private readonly breakConsumeCache = new Map<string, ItemCost[]>();

  // Stars

  getCurrentStar(id: number) {
    return this.getRoleOwnDataById(id)?.Star ?? 0;
  }

  getMaxStar(id: number) {
    return ConfigLoad.GloopPromoteConfigData.getMaxStar(this.getQuality(id));
  }

  getNextStar(id: number) {
    return Math.min(this.getCurrentStar(id) + 1, this.getMaxStar(id));
  }

  /** Whether a gloop can gain stars. Those of the lowest quality can't. */
  isStarCapable(id: number) {
    return this.getMaxStar(id) > 0;
  }

  // Levels

  /** The item that gives a gloop experience. */
  getCostItem(id: number) {
    return Number.parseInt(this.getRoleCfgDataById(id)?.upLevelItemId ?? "", 10) || 0;
  }

  /** Experience needed to get from this level to the next. Undefined for levels that aren't in the table. */
  getNeedExpByLevel(level: number) {
    return ConfigLoad.GloopGrowthData.getNeedExpByLevel(level);
  }

  /** Maximum level of a gloop with this many stars. */
  getMaxLevelByStar(id: number, star: number) {
    const row = this.getRoleCfgDataById(id);
    if (!row) return 0;
    return ConfigLoad.GloopPromoteConfigData.getMaxLevel(row.quality, star) || row.maxLevel;
  }

  getCurrentStarMaxLevel(id: number) {
    return this.getMaxLevelByStar(id, this.getCurrentStar(id));
  }

  getMaxLevel(id: number) {
    return this.getMaxLevelByStar(id, this.getMaxStar(id));
  }

  /**
   * Feeds a gloop one item without waiting for the server, which corrects the record later if necessary.
   * Returns false if the gloop is now above the maximum level for its stars, or isn't owned. Undefined if the
   * level isn't checked.
   */
  localUpgradeRole(id: number) {
    const gloop = this.getRoleOwnDataById(id);
    if (!gloop) return false;
    const itemExp = this.getRoleCfgDataById(id)?.upLevelAddExp ?? 0;
    const bonus = GameDataPlayer.getGamePlayerPropValue("GloopExpAdditionProp");
    let exp = (Number(gloop.Exp) || 0) + Math.floor(itemExp * (1 + bonus));
    let level = gloop.Level;
    let need = this.getNeedExpByLevel(level);
    while (need && exp >= need) {
      exp -= need;
      need = this.getNeedExpByLevel(++level);
    }
    gloop.Exp = exp;
    gloop.Level = level;
    if (SystemInfo.roleUpgradeDebug) {
      Log.d("GloopUpgradeDebug", "localUpgradeRole", id, itemExp, bonus, exp);
    }
    if (!SystemInfo.roleUpgradeCheckMax) return undefined;
    return level <= this.getCurrentStarMaxLevel(id);
  }

  /** Reports to the server how many items a gloop was fed. */
  upgradeRole(id: number, count: number) {
    return sendRequest("GloopUpgrade", { GloopId: id, Count: count });
  }

  // Breaking through to the next star

  getBreakConsume(id: number, star: number): readonly ItemCost[] {
    const key = `${id}:${star}`;
    const existing = this.breakConsumeCache.get(key);
    if (existing) return existing;
    const costs = this.readBreakConsume(id, star);
    this.breakConsumeCache.set(key, costs);
    return costs;
  }

  isBreakItemEnough(id: number, star: number) {
    return this.getBreakConsume(id, star).every(
      ([itemId, count]) => GameDataPlayer.getItemCount(itemId) >= count,
    );
  }

  /** Whether the gloop has reached the maximum level for its stars, and the next star is affordable. */
  canBreak(id: number) {
    const level = this.getRoleOwnDataById(id)?.Level ?? 0;
    return (
      level >= this.getCurrentStarMaxLevel(id) &&
      level < this.getMaxLevel(id) &&
      this.isBreakItemEnough(id, this.getNextStar(id))
    );
  }

  /** Attack bonus from the stars of all gloops, as a fraction. */
  getPromoteTotalValue() {
    const stars = ConfigLoad.GloopPromoteConfigData;
    const factors = this.getALlRoles().map(
      (id) => 1 + stars.getAttrValue(this.getQuality(id), this.getCurrentStar(id)),
    );
    return factors.reduce((product, factor) => product * factor, 1) - 1;
  }

  private readBreakConsume(id: number, star: number): ItemCost[] {
    const stars = ConfigLoad.GloopPromoteConfigData;
    const quality = this.getQuality(id);
    const fragments = stars.getFragmentConsume(quality, star);
    const items = stars.getItemConsume(quality, star);
    return fragments ? [...items, [this.getRoleFrammentId(id), fragments]] : items;
  }
}
