import "#scripts/battle/definitions/fight_tables";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { GameGloop } from "#scripts/entity/roster_records";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getGloopSkills, getSkillId } from "#scripts/game_data/rules/gloop_skills";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { sendRequest } from "#scripts/protocol/send_request";
import { RoleSkinManager } from "./role_skin_manager";

const { MainFieldType } = AppConst;

export const FASHION_LOCK = "Fashion";

export type ItemCost = readonly [itemId: number, count: number];

type Star = TableRow<"GloopPromoteConfigData">;

/** A skill that a new star unlocks or upgrades. */
export interface SkillEffect {
  isNewSkill: boolean;
  /** Skill ID at level 1; 0 if the star changes no skill. */
  baseSkillId: number;
  showSkillId: number;
  extraIndex: number;
}

export interface PromoteEffect {
  showAttr: boolean;
  skillEffects: SkillEffect[];
}

const NO_SKILL: SkillEffect = { isNewSkill: false, baseSkillId: 0, showSkillId: 0, extraIndex: 0 };

/**
 * Data manager of the gloops. Only the server changes them, except for level and experience, which rise
 * locally while the player feeds a gloop.
 */
export class GameDataRoleClass {
  /** The gloop that the roster shows at full size. */
  selectGloop = 0;
  /**
   * ID of the gloop from the first recharge, which the roster marks as new. 0 for none, and once the player
   * has tapped a gloop there.
   */
  newGloop = 0;
  /** Number of fragments that a gloop costs, by quality. Undefined until it is first needed. */
  private synthesisFragmentMap: Map<string, number> | undefined = undefined;
  /**
   * Cost of each star, by gloop and star. Cached, because every card in the roster checks it again when the
   * player's items change.
   */
  private readonly breakConsumeCache = new Map<string, ItemCost[]>();

  init() {
    register_handler("GamePlayer", "GloopManager", (_player, id, before, now) => {
      // Ignore changes inside a gloop, because the gloop reports them itself.
      if (before === now) return;
      Notifier.trigger(GameEventType.HEAD_ITEM_CHANGE, Number(id));
      Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
      Notifier.trigger(GameEventType.GAME_DATA_ROLE);
    });
    register_handler("GameGloop", "Level", this.notifyLevel);
    register_handler("GameGloop", "Exp", this.notifyLevel);
    register_handler("GameGloop", "Star", ({ ID: gloopId }, _slot, before, star) => {
      if (star > (before || 0)) Notifier.trigger(GameEventType.ROLE_STAR_UPDATE, { gloopId, star });
    });
    register_handler("GameGloop", "ArtifactId", ({ ID: gloopId }, _slot, _before, artifactId) => {
      Notifier.trigger(GameEventType.ROLE_ARTIFACT_UPDATE, { gloopId, artifactId });
    });
    register_handler("GameGloop", "FashionId", ({ ID: gloopId }, _slot, oldId, fashionId) => {
      Notifier.trigger(GameEventType.ROLE_FASHION_UPDATE, { gloopId, fashionId, oldId });
    });
  }

  notifyLevel = (gloop: GameGloop) => {
    Notifier.trigger(GameEventType.GAME_DATA_ROLE, gloop);
  };

  // All gloops of the game, and those that the player owns

  getALlRoles(): readonly number[] {
    return ConfigLoad.GloopHandBookData.getAllRoleId();
  }

  getRoleManager() {
    return GameDataPlayer.getGamePlayer().GloopManager;
  }

  getOwnRoles(): number[] {
    return this.getRoleManager().keys().map(Number);
  }

  getRoleCfgDataById(id: number) {
    return ConfigLoad.GloopHandBookData.getDataById(id);
  }

  /** The player's record of a gloop; undefined if the player doesn't own it. */
  getRoleOwnDataById(id: number) {
    return this.getRoleManager().get(id);
  }

  getRoleAllDataById(id: number) {
    return { configData: this.getRoleCfgDataById(id), ownData: this.getRoleOwnDataById(id) };
  }

  /** The gloop that an item represents. */
  getDataByItemId(itemId: number) {
    return ConfigLoad.GloopHandBookData.getDataByItemId(itemId) ?? null;
  }

  getQuality(id: number) {
    return this.getRoleCfgDataById(id)?.quality ?? "";
  }

  /** Whether there is a new gloop in the roster, for its badge. */
  hasNew() {
    return this.newGloop > 0;
  }

  // The line-up of the main line

  /** First gloop of the main line's line-up; undefined if the player doesn't own it. */
  getBattleRole() {
    return this.getRoleOwnDataById(bus.gamedata_lineup.getLineByType(MainFieldType)[0]);
  }

  /** Makes the gloop fight alone in the main line. */
  emBattleRole(id: number) {
    return bus.gamedata_lineup.setHeroes([id], MainFieldType);
  }

  // Fragments

  getRoleFrammentId(id: number) {
    return this.getRoleCfgDataById(id)?.fragmentID ?? 0;
  }

  getRoleFrammentCount(id: number) {
    const fragment = this.getRoleFrammentId(id);
    return fragment ? GameDataPlayer.getItemCount(fragment) : 0;
  }

  /** Number of fragments that the gloop costs. */
  getRoleSynthesisFragmentCount(id: number) {
    this.synthesisFragmentMap ??= readFragmentCounts();
    return this.synthesisFragmentMap?.get(this.getQuality(id)) ?? 0;
  }

  // Levels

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

  /** Bonuses that levels add to the player's properties. */
  getSkillData(id: number) {
    return ConfigLoad.GloopHandBookData.getSkillData(id);
  }

  /** The item that gives a gloop experience. */
  getCostItem(id: number) {
    return Number.parseInt(this.getRoleCfgDataById(id)?.upLevelItemId ?? "", 10) || 0;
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

  // Stars, which raise the maximum level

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

  /** Attack bonus from the stars of all gloops, as a fraction. */
  getPromoteTotalValue() {
    const stars = ConfigLoad.GloopPromoteConfigData;
    const factors = this.getALlRoles().map(
      (id) => 1 + stars.getAttrValue(this.getQuality(id), this.getCurrentStar(id)),
    );
    return factors.reduce((product, factor) => product * factor, 1) - 1;
  }

  // Breaking through to the next star

  /** Whether the gloop has reached the maximum level for its stars, and the next star is affordable. */
  canBreak(id: number) {
    const level = this.getRoleOwnDataById(id)?.Level ?? 0;
    return (
      level >= this.getCurrentStarMaxLevel(id) &&
      level < this.getMaxLevel(id) &&
      this.isBreakItemEnough(id, this.getNextStar(id))
    );
  }

  isBreakItemEnough(id: number, star: number) {
    return this.getBreakConsume(id, star).every(
      ([itemId, count]) => GameDataPlayer.getItemCount(itemId) >= count,
    );
  }

  /** Cost of a star. */
  getBreakConsume(id: number, star: number): readonly ItemCost[] {
    const key = `${id}:${star}`;
    const existing = this.breakConsumeCache.get(key);
    if (existing) return existing;
    const costs = this.readBreakConsume(id, star);
    this.breakConsumeCache.set(key, costs);
    return costs;
  }

  private readBreakConsume(id: number, star: number): ItemCost[] {
    const stars = ConfigLoad.GloopPromoteConfigData;
    const quality = this.getQuality(id);
    const fragments = stars.getFragmentConsume(quality, star);
    const items = stars.getItemConsume(quality, star);
    return fragments ? [...items, [this.getRoleFrammentId(id), fragments]] : items;
  }

  // Skills

  getSkillNameById(skillId: number) {
    return ConfigLoad.SkillData.getDataById(skillId)?.SkillName ?? "";
  }

  /** IDs of all skills that the gloop has now. `id` may also be the `RoleID` of its fashion. */
  getGloopSkill(id: number, isHelper = false): number[] {
    const gloopId = ConfigLoad.FashionConfigData.getHeroId(id);
    const row = this.getRoleCfgDataById(gloopId);
    const gloop = this.getRoleOwnDataById(gloopId);
    if (!row || !gloop) return [];
    const { own, others } = getGloopSkills(ConfigLoad.GloopPromoteConfigData, row, gloop, isHelper);
    return own === undefined ? others : [own, ...others];
  }

  /** The gloop's own skill, and the level at which it is unlocked. */
  getSelfSkillData(id: number) {
    return ConfigLoad.GloopHandBookData.getSelfSkillData(id);
  }

  getSelfSkillId(id: number) {
    return this.getRoleCfgDataById(id)?.selfSkill ?? 0;
  }

  /** Group of the gloop's own skill once stars have upgraded it; 0 if they never do. */
  getBreakSkillId(id: number) {
    return this.getRoleCfgDataById(id)?.selfbreakSkillID ?? 0;
  }

  /** The passive and the extra skills, at level 1. */
  getExtraSkillData(id: number) {
    return ConfigLoad.GloopHandBookData.getExtraSkillData(id);
  }

  // Skills by index: 0 for the gloop's own skill, then the passive ones, then those that stars unlock

  getSelfOrExtraSkillId(id: number, index?: number) {
    const slot = this.checkExtraIndex(index);
    if (slot === 0) return this.getSelfSkillId(id);
    const group = this.getPassiveGroups(id)[slot - 1];
    return group ? getSkillId(group, 1) : ConfigLoad.GloopHandBookData.getExtraSkillIdByIndex(id, slot);
  }

  getSkillIdByLevel(id: number, index?: number, level = 1) {
    const slot = this.checkExtraIndex(index);
    const first = this.getSelfOrExtraSkillId(id, slot);
    if (slot > 0) return first && first + level - 1;
    const group = this.getBreakSkillId(id);
    return level > 1 && group ? getSkillId(group, level) : first;
  }

  getSelfOrExtraCurrentSkillId(id: number, index?: number) {
    return this.getSkillIdByLevel(id, index, this.getCurrentSkillLevel(id, index));
  }

  /** Current level of a skill; undefined for an extra skill that no star has unlocked yet. */
  getCurrentSkillLevel(id: number, index?: number): number | undefined {
    const slot = this.checkExtraIndex(index);
    const stars = ConfigLoad.GloopPromoteConfigData;
    const quality = this.getQuality(id);
    const star = this.getCurrentStar(id);
    if (this.isExtraSkill(id, slot)) return stars.getExtraSkillLevel(quality, star, slot);
    const level =
      slot === 0 ? stars.getSkillLevel(quality, star) : stars.getPassiveSkillLevels(quality, star)[slot - 1];
    return level || 1;
  }

  /** Image for a skill level; by default, for the current level. */
  getSkillLevelPath(id: number, index?: number, level = this.getCurrentSkillLevel(id, index)) {
    return `${GameDataConst.SkillLevelPath}${level}`;
  }

  getSkillAllLevels(id: number, index?: number) {
    return ConfigLoad.GloopPromoteConfigData.getSkillAllLevels(
      this.getQuality(id),
      this.checkExtraIndex(index),
    );
  }

  getSkillLevelUnlockStar(id: number, index: number | undefined, level: number) {
    const slot = this.checkExtraIndex(index);
    const stars = ConfigLoad.GloopPromoteConfigData;
    const quality = this.getQuality(id);
    if (slot === 0) return stars.getSkillLevelUnlockStar(quality, level);
    if (this.isExtraSkill(id, slot)) return stars.getExtraSkillLevelUnlockStar(quality, slot, level);
    return stars.getPassiveSkillLevelUnlockStar(quality, slot, level);
  }

  /**
   * Whether a skill has reached a level. Level 1 of the gloop's own skill and of passive skills depends on
   * the gloop's level, not on its stars.
   */
  isSkillUnlock(id: number, index: number | undefined, level: number) {
    const slot = this.checkExtraIndex(index);
    if (level !== 1 || this.isExtraSkill(id, slot))
      return this.getCurrentStar(id) >= (this.getSkillLevelUnlockStar(id, slot, level) || 0);
    const row = this.getRoleCfgDataById(id);
    const gloop = this.getRoleOwnDataById(id);
    if (!row) return false;
    return (gloop ? gloop.Level || 1 : -1) >= row.selfSkillUnlockLevel;
  }

  /** Converts an index to a number; 0 if it is missing or invalid. */
  checkExtraIndex(index?: number | string) {
    return Number.parseInt(`${index ?? 0}`, 10) || 0;
  }

  private getPassiveGroups(id: number) {
    return this.getRoleCfgDataById(id)?.selfpassiveSkillID ?? [];
  }

  private isExtraSkill(id: number, index: number) {
    return index > this.getPassiveGroups(id).length;
  }

  // Effects of a new star

  /** The changes to show for a new star. `before` is the previous star. */
  getShowPromoteEffect(id: number, now: Star, before?: Star): PromoteEffect {
    const isFirst = now.star === 1;
    const hasChanged = (column: "attrValue" | "skillLevel" | "extraLevel" | "extraIndex") =>
      isFirst ? now[column] > 0 : before !== undefined && now[column] !== before[column];

    const skillEffects = [NO_SKILL];
    if (hasChanged("skillLevel")) skillEffects[0] = this.createSkillEffect(id, 0, now.skillLevel);
    else if (hasChanged("extraLevel") || (!isFirst && hasChanged("extraIndex"))) {
      const index = this.getPassiveGroups(id).length + now.extraIndex;
      const isNewSkill = now.extraLevel === 1;
      skillEffects[0] = { ...this.createSkillEffect(id, index, now.extraLevel), isNewSkill };
    }
    // Add the passive skill, which is upgraded together with the gloop's own skill.
    if (before?.passiveLevel.includes("1,1") && now.passiveLevel.includes("1,2"))
      skillEffects.push(this.createSkillEffect(id, 1, 2));
    return { showAttr: hasChanged("attrValue"), skillEffects };
  }

  private createSkillEffect(id: number, index: number, level: number): SkillEffect {
    return {
      isNewSkill: false,
      baseSkillId: this.getSkillIdByLevel(id, index, 1),
      showSkillId: this.getSkillIdByLevel(id, index, level),
      extraIndex: index,
    };
  }

  // Fashions

  /** Whether the player can unlock any fashion, for its badge. */
  isUnlockFashion() {
    return isFashionOpen() && Object.values(ConfigLoad.FashionConfigData.getAll()).some(isUnlockable);
  }

  /** Whether the player can unlock a fashion of this gloop. */
  isFashionUnlock(id: number) {
    return isFashionOpen() && (ConfigLoad.FashionConfigData.getHeroFashion(id) ?? []).some(isUnlockable);
  }

  /** Whether the player can unlock this fashion. */
  isFashionIdxUnlock(row: TableRow<"FashionConfigData">) {
    return isFashionOpen() && isUnlockable(row);
  }

  // Figures. A `viewRoleId` is the ID of a gloop, or the `RoleID` of the fashion that it wears.

  getViewRoleId(id: number, fashionId?: number) {
    return (fashionId && ConfigLoad.FashionConfigData.getField(fashionId, "RoleID")) || id;
  }

  getSelfViewRoleId(id: number) {
    return this.getViewRoleId(id, this.getRoleOwnDataById(id)?.FashionId);
  }

  getRoleSpinePath(viewRoleId: number) {
    const unit = ConfigLoad.UnitData.getDataById(viewRoleId);
    if (unit) return RoleSkinManager.getConfig(unit.SkinID)?.spine || null;
    Log.e(`UnitData ${viewRoleId} is null`);
    return null;
  }

  /** Offset of the unit's wings from their default position. */
  getWingOffset(unitId: number): [x: number, y: number] {
    const unit = ConfigLoad.UnitData.getDataById(unitId);
    const { x = 0, y = 0 } = (unit && RoleSkinManager.getConfig(unit.SkinID)?.wingOffset) ?? {};
    return [x, y];
  }
}

/** Reads pairs of quality and count: "A,10|S,10". */
function readFragmentCounts() {
  const text = ConfigLoad.GlobalConfigData.getString(GlobalCfgId.GLOOP_SYNTHESIS);
  if (!text) return undefined;
  const pairs = text.split("|").map((pair) => pair.split(","));
  return new Map(pairs.map(([quality, count]) => [quality, Number.parseInt(count, 10) || 0]));
}

const isFashionOpen = () => core.SystemLock.isUnlock(FASHION_LOCK);

/** Whether the player doesn't own the fashion, but can pay for it. */
function isUnlockable({ ID, UnlockID }: TableRow<"FashionConfigData">) {
  if (GameDataPlayer.getGamePlayer().FashionMgr.Fashions.get(ID)) return false;
  return parseItems(UnlockID).every(({ itemId, count }) => GameDataPlayer.getItemCount(itemId) >= count);
}

export const GameDataRole = new GameDataRoleClass();

bus.setModule("gamedata_role", GameDataRole);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_role: GameDataRoleClass;
  }
}
