import type { Skeleton } from "#engine/widgets/skeleton";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GoodsManager, type OwnBonus } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { groupRows, type Keyed } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { Const } from "#scripts/global/definitions/const2";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { JumpTarget } from "#scripts/global/definitions/jump";
import { type JumpExtra, JumpModule } from "#scripts/global/definitions/jump_module";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { watchWindow } from "#scripts/global/windows/watch_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { type ShownCallback, showFigure } from "./wing_figures";

@regSysConfig("GameDataWing")
class WingSettings {
  /** Whether gloops have a slot for wings. */
  Wing = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends WingSettings {}
}

const LOG_TAG = "[GameDataWing]";
const FIGURES_FOLDER = "animation/wing/";
const DEFAULT_MAX_LEVEL = 99;
/** Row of `GlobalConfigData` that enables the window with senior wings. */
const SENIOR_WINDOW_ROW = 12086;
const DRAW_WINDOW_NAME = "wing_draw_window";
/** ID of the wing draw among the shop's special offers. */
const DRAW_ID = 4;

type WingRow = TableRow<"WingsAttributeConfigData">;
type SeniorRow = TableRow<"SeniorWingConfigData">;

/** A level at which a wing gains a skill, or the skill's next level. */
export interface SkillStep {
  sId: number;
  sLevel: number;
  unlockLevel: number;
}

/** A property, and its bonus in percent. */
interface WingBonus extends OwnBonus {
  prop: string;
}

/** Removes the rounding errors that sums of fractions have after the second decimal place. */
const roundBonus = (value: number) => Number(value.toFixed(2));

/**
 * Wings, of which each gloop can wear one pair. A senior wing can be attached to them.
 *
 * A wing is identified by its group, which is the ID of its item. `wingId` is the ID of its table row for a
 * level: 100 × group + level, where level 0 is a locked wing. Senior wings have stars instead of levels,
 * starting at 1.
 */
export class GameDataWingClass extends GoodsManager {
  /** Groups by quality, in the order in which screens show them. */
  wingsData: Record<number, number[]> = {};
  wingsMaxLvl: Record<number, number> = {};
  wingsSkillHelpData: Record<number, SkillStep[]> = {};
  seniorWingGroupIds: readonly number[] = [];
  seniorWingData: Keyed<readonly SeniorRow[]> = {};
  /** ID of the wing that is selected in the open list of wings. */
  private showingGroupId = 0;

  override init() {
    super.init();
    const sortAndNotify = () => {
      this.sortData();
      Notifier.trigger(GameEventType.ROLE_WING_UPDATE);
    };
    const notifySeniorWingsChanged = () => Notifier.trigger(GameEventType.WING_SENNIOR_DATA_UPDATE);
    register_handler("GameWingsManager", "Wings", sortAndNotify);
    register_handler("GameWingsManager", "WingToGloop", sortAndNotify);
    register_handler("GameWingsManager", "WingsDraw", () => Notifier.trigger(GameEventType.WING_DRAW_UPDATE));
    register_handler("GameWingsManager", "SeniorWings", notifySeniorWingsChanged);
    register_handler("GameWingsManager", "SeniorWingToWing", notifySeniorWingsChanged);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.initData, this);
    // Check the badges again, because the player may have fragments long before gloops can wear wings.
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.checkBadges, this);
    JumpModule.registerTarget(JumpTarget.WingDraw, this);
  }

  /** Reads the wings again, because the tables can load after the player's record. */
  override onConfigLoaded(tables: LoadedTables) {
    super.onConfigLoaded(tables);
    this.initData();
  }

  /** Reads the wings from the tables, and sorts them. */
  initData() {
    this.wingsData = {};
    this.wingsMaxLvl = {};
    this.wingsSkillHelpData = {};
    const rows = Object.values(ConfigLoad.WingsAttributeConfigData?.getAll() ?? {});
    const visible = rows.filter(({ isHide }) => !isHide);
    for (const [group, levels] of Object.entries(groupRows(visible, "WingsGroupId"))) {
      const quality = this.getWingQuality(Number(group));
      this.wingsData[quality] ??= [];
      this.wingsData[quality].push(Number(group));
      this.wingsMaxLvl[Number(group)] = levels[levels.length - 1].WingsLevel;
      this.wingsSkillHelpData[Number(group)] = getSkillSteps(levels);
    }
    const stars = Object.values(ConfigLoad.SeniorWingConfigData?.getAll() ?? {});
    this.seniorWingData = groupRows(stars, "SeniorMountGroupId");
    this.seniorWingGroupIds = Object.keys(this.seniorWingData).map(Number);
    this.sortData();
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

  get WingsManager() {
    return GameDataPlayer.getGamePlayer().WingsManager;
  }

  // A wing and its level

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

  getMaxLvl(group: number) {
    return this.wingsMaxLvl[group] || DEFAULT_MAX_LEVEL;
  }

  /** Returns the ID of the table row for a level, by default the level of the player's wing. */
  getIdByGroupId(group: number, level = this.getWingLevel(group)) {
    return 100 * group + level;
  }

  getWingCfg(wingId: number): WingRow | undefined {
    return ConfigLoad.WingsAttributeConfigData.getOne(wingId);
  }

  getWingQuality(itemId: number) {
    return this.getItemConfig(itemId)?.quality ?? 0;
  }

  getWingName(itemId: number) {
    return this.getItemConfig(itemId)?.name ?? "";
  }

  // Skills and bonuses

  getSkills(wingId: number): number[] {
    const row = this.getWingCfg(wingId);
    return row ? [row.SkillID_1, row.SkillID_2, row.SkillID_3].filter((skill) => skill > 0) : [];
  }

  getSkillHelpList(group: number): readonly SkillStep[] {
    return this.wingsSkillHelpData[group] ?? [];
  }

  getOwnAdd(wingId: number): WingBonus[] {
    const row = this.getWingCfg(wingId);
    if (!row) Log.e(LOG_TAG, "no such wing:", wingId);
    if (row?.OwnAttributes?.length) return row.OwnAttributes.map((bonus) => this.getAddAndProp(bonus));
    return ["AttackProp", "HpProp"].map((prop) => ({ prop, add: 0 }));
  }

  override getOwnAddById(group: number, level: number) {
    return this.getOwnAdd(100 * group + level)[0];
  }

  /** Converts a bonus like "AttackProp:0.2". */
  getAddAndProp(bonus: string): WingBonus {
    const [prop, value] = bonus.split(":");
    return { prop, add: roundBonus(100 * Number(value)) };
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

  // Lists of wings

  /** Returns the visible wings by quality. */
  getShowData() {
    return this.wingsData;
  }

  getTotalCnt() {
    return Object.values(this.wingsData).flat().length;
  }

  getCntByQuality(quality: number) {
    return this.wingsData[quality]?.length ?? 0;
  }

  private getOwnedWings() {
    return Object.values(this.wingsData)
      .flat()
      .filter((group) => this.isHaveItem(group));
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

  getOwnCnt() {
    return this.getOwnedWings().length;
  }

  getOwnCntByQuality(quality: number) {
    return this.getAllOwnWingData()[quality]?.length ?? 0;
  }

  // Browsing: best quality first. After the last wing, the first one follows.

  /** All wings in the order in which the player browses them. */
  private getBrowsingOrder() {
    const qualities = Object.keys(this.wingsData).map(Number);
    return qualities.sort((a, b) => b - a).flatMap((quality) => this.wingsData[quality]);
  }

  private getNeighbor(group: number, step: number) {
    const all = this.getBrowsingOrder();
    const index = all.indexOf(group);
    return index < 0 ? 0 : all[(index + step + all.length) % all.length];
  }

  getPre(group: number) {
    return this.getNeighbor(group, -1);
  }

  getNext(group: number) {
    return this.getNeighbor(group, 1);
  }

  getFirstWingId() {
    return this.getBrowsingOrder()[0] ?? 0;
  }

  isFirst(group: number) {
    return this.getFirstWingId() === group;
  }

  isLast(group: number) {
    return this.getBrowsingOrder().at(-1) === group;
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

  getSeniorWingCfg(seniorWingId: number): SeniorRow | undefined {
    return ConfigLoad.SeniorWingConfigData.getOne(seniorWingId);
  }

  getSeniorCfgByGroupId(seniorGroup: number, star?: number) {
    return this.getSeniorWingCfg(this.getIdBySeniorGroupId(seniorGroup, star));
  }

  /** Rows of a senior wing, one for each star. */
  getSeniorDataByGroupId(seniorGroup: number): readonly SeniorRow[] {
    return this.seniorWingData[seniorGroup] ?? [];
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

  /** The senior wing that is attached to this wing. */
  getSernorByWingGroupId(group: number): number | undefined {
    return this.WingsManager.WingToSeniorWing.get(group) || undefined;
  }

  /** The wing to which this senior wing is attached. */
  getWingBySeniorGroupId(seniorGroup: number): number | undefined {
    return this.WingsManager.SeniorWingToWing.get(seniorGroup) || undefined;
  }

  // Badges

  private checkBadges() {
    RedDotSystem.getInstance().checkJuniorWing();
    RedDotSystem.getInstance().checkSeniorWing();
  }

  /** Whether the page of the normal wings needs a badge. While the page is locked, it has none. */
  isJuniorRed() {
    return SystemLock.isUnlock(SystemTargetType.Wing) && this.isUnlockOrUpgrade();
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

  /** Whether the player can pay for the next star of any senior wing. False while senior wings are locked. */
  isSeniorRed() {
    if (!SystemLock.isUnlock(SystemTargetType.SeniorWing)) return false;
    return this.seniorWingGroupIds.some((group) => this.canGainStar(group));
  }

  // Figures. Without wings, the skeleton is emptied. `done` is called once the figure is animated.

  /** Shows the wings of one of the player's gloops. */
  setWingSpine(skeleton: Skeleton, gloopId: number, done?: ShownCallback) {
    showFigure(skeleton, this.getWornWingPath(gloopId), this.WingsManager.GloopToWing.get(gloopId), done);
  }

  /** Shows the wings of any player's gloop. */
  setOhterPlayerWingSpine(skeleton: Skeleton, group: number, seniorWingId = 0, done?: ShownCallback) {
    showFigure(skeleton, this.getWingPath(group, seniorWingId), group, done);
  }

  setWingSpineByGroupId(skeleton: Skeleton, group?: number, done?: ShownCallback) {
    showFigure(skeleton, this.getSpinPath(group ?? 0), group, done);
  }

  /** Shows a senior wing as it looks with the player's number of stars, or the figure at `path` if given. */
  setSeniorWingSpineByGroupId(skeleton: Skeleton, seniorGroup?: number, path = "", done?: ShownCallback) {
    showFigure(skeleton, seniorGroup ? path || this.getSeniorSpinPath(seniorGroup) : "", seniorGroup, done);
  }

  getWornWingPath(gloopId: number) {
    const group = this.WingsManager.GloopToWing.get(gloopId) ?? 0;
    const senior = this.getSernorByWingGroupId(group);
    return senior ? this.getSeniorSpinPath(senior) : this.getSpinPath(group);
  }

  /** Path of the senior wing's figure, or of the wing's own if `seniorWingId` is 0. */
  getWingPath(group: number, seniorWingId: number) {
    return this.getSeniorSpinPathByWingSeniorId(seniorWingId) || this.getSpinPath(group);
  }

  /** Path of a wing's figure, which is the same at all levels. */
  getSpinPath(group: number) {
    const skin = group ? this.getWingCfg(100 * group)?.spineID : undefined;
    return skin ? FIGURES_FOLDER + skin : "";
  }

  getSeniorSpinPath(seniorGroup: number) {
    return seniorGroup ? this.getSeniorSpinPathByWingSeniorId(this.getIdBySeniorGroupId(seniorGroup)) : "";
  }

  /** Path of a senior wing's figure; "" for none. */
  getSeniorSpinPathByWingSeniorId(seniorWingId = 0) {
    const skin = seniorWingId > 0 ? this.getSeniorWingCfg(seniorWingId)?.SkinId : undefined;
    return skin ? FIGURES_FOLDER + skin : "";
  }

  // Images

  getQualityPath(quality: number) {
    return `${Const.WingPath}quality_${quality}`;
  }

  getQualityLightPath(quality: number) {
    return `${Const.WingPath}quality_light_${quality}`;
  }

  getProgressDotPath(isLit: boolean) {
    return `${Const.WingPath}progress_dot_${Number(isLit)}`;
  }

  // Requests, which return whether they succeeded. `wingId` stands for the wing's current level.

  wear(wingId: number, gloopId: number) {
    return confirmSuccess(
      sendRequestOnce("WingWear", { WingId: wingId, GloopId: gloopId }),
      () => "i18n_1018",
    );
  }

  unwear(wingId: number) {
    return confirmSuccess(sendRequestOnce("WingUnwear", { WingId: wingId }), () => "i18n_1019");
  }

  /**
   * Gives a gloop this wing. Takes off the gloop's own wing, if any. `oldGloopId` is the gloop that still
   * wears this wing, or 0.
   */
  replace(wingId: number, targetGloopId: number, oldGloopId: number) {
    const gloops = { TargetGloopId: targetGloopId, OldGloopId: oldGloopId };
    return confirmSuccess(
      sendRequestOnce("WingReplace", { WingId: wingId, ...gloops }),
      () => "i18n_833i18n_12058",
    );
  }

  /** Unlocks the wing, or raises its level. */
  upgrade(wingId: number) {
    return confirmSuccess(
      sendRequestOnce("WingUpgrade", { WingId: wingId }),
      ({ IsUpgrade }) => `${IsUpgrade === 1 ? "i18n_10420" : "i18n_18"}i18n_12058`,
    );
  }

  // Windows

  openWingWindow(gloopId: number) {
    const groupId = this.WingsManager.GloopToWing.get(gloopId) || this.getFirstWingId();
    this.setShowingGroupId(groupId);
    const isNew = ConfigLoad.GlobalConfigData.getInt(SENIOR_WINDOW_ROW) === 1;
    openWindow(isNew ? "personal_wing_new_window" : "personal_wing_window", { gloopId, groupId });
  }

  getShowingGroupId() {
    return this.showingGroupId;
  }

  setShowingGroupId(group: number) {
    this.showingGroupId = group;
  }

  /** Whether the draw window can be opened. If not, shows the reason. */
  isCanOpenDrawWindow() {
    const isEnabled = GF.bFuncOpen(GlobalCfgId.WINGS);
    if (isEnabled && SystemLock.isUnlock(SystemTargetType.Wing)) return true;
    GF.showTip(isEnabled ? SystemLock.getDesc(SystemTargetType.Wing) : "i18n_912");
    return false;
  }

  tryOpenDrawWindow(drawId = DRAW_ID) {
    if (this.isCanOpenDrawWindow()) openWindow(DRAW_WINDOW_NAME, drawId);
  }

  onHandleJump(data: unknown, extra: JumpExtra = {}) {
    if (!this.isCanOpenDrawWindow()) return extra.onJumpCheck?.(1);
    extra.onJumpCheck?.(0);
    watchWindow(DRAW_WINDOW_NAME, extra);
    openWindow(DRAW_WINDOW_NAME, (data as { drawId?: number } | undefined)?.drawId ?? DRAW_ID);
  }
}

function getSkillSteps(levels: readonly WingRow[]): SkillStep[] {
  const lastSkills = [0, 0, 0];
  return levels.flatMap((row) => {
    const skills = [
      [row.SkillID_1, row.SkillLevel_1],
      [row.SkillID_2, row.SkillLevel_2],
      [row.SkillID_3, row.SkillLevel_3],
    ];
    return skills.flatMap(([sId, sLevel], slot) => {
      if (row.WingsLevel === 0 || sId <= 0 || sId === lastSkills[slot]) return [];
      lastSkills[slot] = sId;
      return [{ sId, sLevel, unlockLevel: row.WingsLevel }];
    });
  });
}

async function confirmSuccess<WingResponse extends { Code?: number }>(
  request: Promise<WingResponse | undefined>,
  tip: (response: WingResponse) => string,
) {
  const response = await request;
  if (!response || response.Code) return false;
  GF.showTip(tip(response));
  return true;
}

export const GameDataWing = new GameDataWingClass();

bus.setModule("GameDataWing", GameDataWing);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataWing: GameDataWingClass;
  }
}
