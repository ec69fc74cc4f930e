import type { Point } from "#engine/geometry";
import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { MountConst, type MountFigure, MountItemType, parseBonus } from "#scripts/commons/stars/mount_facts";
import { register_handler } from "#scripts/entity/watchers";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { parseRounds, type RoundFight } from "#scripts/fight/round_fight";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { MOUNT_LEVELS_PER_TIER } from "#scripts/game_data/rules/growth_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { JumpModule } from "#scripts/global/definitions/jump_module";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import "./mount_events";

const TAG = "[GameDataMount]";
const FIGURE_FOLDER = "animation/mount/spine/";
/** ID of the exchange shop with senior mounts. */
const MOUNT_SHOP_ID = 103;
/** Y position of tips about mounts, so that they appear above the mount. */
const TIP_Y = 450;
/** ID of the trial's dungeon, which is also the type of its fights and its line-up. */
const TRIAL_ID = AppConst.DungeonMountId;

type MountRow = TableRow<"BaseMountConfigData"> | TableRow<"SeniorMountConfigData">;

/** Whether a senior mount can get its next star, or why not. */
export enum SeniorUpgrade {
  Ready = 0,
  NoSuchMount = 1,
  HighestStar = 10,
  TooFewCopies = 100,
}

/** Notifications to the caller that starts a fight. After `NoTicket` or `NoLineup`, no fight starts. */
export enum TrialStep {
  NoTicket = 1,
  NoLineup = 2,
  /** The request is being sent. */
  Requested = 3,
  /** The fight begins. */
  Started = 4,
}

/** A fight of the mount trial. */
interface Trial {
  rounds: RoundFight;
  level: number;
  isFirstFight: boolean;
  isWon: boolean;
  blopInfo: object[];
}

/**
 * Mounts: the junior line, which all players go through, and the senior ones, which have skills. Players win
 * food for the junior line in the mount trial.
 */
export class GameDataMountClass {
  /** ID of the senior mount that is selected on the page with the skill slots. */
  equipSelectMountId = 0;
  /** Whether a fight of the trial is being shown: from the server's response until it ends or is left. */
  bFighting = false;
  /** The last fight of the trial, until the next one is requested. */
  private trial: Trial | undefined = undefined;

  init() {
    Notifier.listen(FightEventType.MOUNT_FIGHT_ROUND, () => this.trial?.rounds.scheduleNextRound(), this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
    JumpModule.registerTarget("mountshop", {
      onHandleJump: () => openWindow("guild_shop_window", { shopId: MOUNT_SHOP_ID }),
    });
    const notify = (
      ...events: ("MOUNT_JUNIOR_DATA_UPDATE" | "MOUNT_SENNIOR_DATA_UPDATE" | "MOUNT_EQUIP_UPDATE")[]
    ) => {
      for (const event of events) Notifier.trigger(GameEventType[event]);
    };
    register_handler("GameMountManager", "MountTier", () =>
      Notifier.trigger(GameEventType.MOUNT_JUNIOR_VIEW_CHANGE),
    );
    register_handler("GameMountManager", "MountSkins", () =>
      notify("MOUNT_JUNIOR_DATA_UPDATE", "MOUNT_SENNIOR_DATA_UPDATE"),
    );
    register_handler("GameMountManager", "BattleSkillMountGroupIds", (_mounts, type) =>
      Notifier.trigger(FrameEvent.MOUNT_EQUIP_BATTLE_UPDATE, Number(type)),
    );
    register_handler("GamePlayer", "MountMgr", () =>
      notify("MOUNT_JUNIOR_DATA_UPDATE", "MOUNT_EQUIP_UPDATE"),
    );
    Notifier.listen(
      GameEventType.GAME_DATA_USER,
      ({ itemId }) => {
        if (!itemId || isMountOrFood(itemId)) notify("MOUNT_JUNIOR_DATA_UPDATE", "MOUNT_SENNIOR_DATA_UPDATE");
      },
      this,
    );
  }

  get MountMgr() {
    return GameDataPlayer.getGamePlayer().MountMgr;
  }

  /**
   * Whether the player can use mounts. Players who already have one can, even if they no longer meet the
   * condition that unlocks mounts.
   */
  isMountOPen() {
    const { MountLevel, MountTier } = this.MountMgr;
    return (
      Boolean(SystemInfo.Mount) &&
      (MountLevel >= 1 || MountTier >= 1 || SystemLock.isUnlock(SystemTargetType.Mount))
    );
  }

  // Junior and senior mounts

  getMountType(itemId: number): MountItemType | undefined {
    return GameDataGoods.getItemConfig(itemId)?.itemDetailType;
  }

  getMountQuanlity(itemId: number) {
    return GameDataGoods.getItemConfig(itemId)?.quality;
  }

  getMountName(itemId: number) {
    return GameDataGoods.getItemConfig(itemId)?.name;
  }

  /** Table rows for the levels of a junior mount's tier, or for the stars of a senior mount. */
  getMountConfig(itemId: number): readonly MountRow[] | null | undefined {
    const type = this.getMountType(itemId);
    if (type === MountItemType.Junior) return ConfigLoad.BaseMountConfigData.getCfgByMountItemId(itemId);
    if (type === MountItemType.Senior) return ConfigLoad.SeniorMountConfigData.getCfgByGroup(itemId);
    return null;
  }

  getSpineInfo(mountId?: number): MountFigure | null {
    if (!mountId) return null;
    const row = this.getMountConfig(mountId)?.[0];
    if (!row) {
      Log.e(TAG, "no such mount:", mountId);
      return null;
    }
    if (!row.SkinId) return null;
    return {
      front: `${FIGURE_FOLDER}${row.SkinId}_qian`,
      back: `${FIGURE_FOLDER}${row.SkinId}_hou`,
      offsetY: row.OffsetY || 0,
      uiOffsetXY: parsePoint(row.UIOffsetXY),
      shadowOffsetX: row.ShadowOffsetX,
      shadowOffsetY: row.ShadowOffsetY,
      shadowWidth: row.ShadowWidth,
      scale: row.Scale,
    };
  }

  /** Makes the player ride a mount, or dismount if they already ride it. */
  async c2sMountEquip(mountId: number) {
    const isRidden = mountId === this.MountMgr.BattleMountId;
    const response = await (isRidden
      ? sendRequest("Mount_Unwear")
      : sendRequest("Mount_Wear", { MountId: mountId }));
    if (response.Code === 0) GF.showTip(isRidden ? "i18n_11821" : "i18n_11820", true, TIP_Y);
    return response;
  }

  /**
   * Upgrades a mount, with materials in the junior line and otherwise with copies of the mount. The server
   * ignores `type`.
   */
  c2sMountUpgrade(mountId: number, type = 1) {
    return sendRequestOnce("Mount_Upgrade", { MountId: mountId, Type: type });
  }

  // The junior line, whose mounts are tiers with levels

  /** ID of the item that represents a tier. 0, for players without a mount, counts as the first tier. */
  getNormalMountId(tier: number, level = 1) {
    return (
      ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(Math.max(tier || 1, 1), level)?.BaseMountItemId ??
      0
    );
  }

  /**
   * Values and names of a level's bonuses; "" if there is no such level. The level after a tier's last one is
   * the first level of the next tier.
   */
  getLevelAttribute(tier: number, level: number): [values: string[], names: string[]] | "" {
    const [rank, index] = level > MOUNT_LEVELS_PER_TIER ? [tier + 1, 1] : [tier, level];
    const bonuses = ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(rank, index)?.LevelOwnAttributes;
    if (!bonuses) return "";
    const parsedBonuses = bonuses.map(parseBonus);
    return [parsedBonuses.map(({ value }) => value), parsedBonuses.map(({ name }) => name)];
  }

  /** Bonus of a tier, such as "Crit. Hit Dmg Bonus+10%"; "" if there is no such tier. */
  getStageAttribute(tier: number) {
    const bonus = ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(tier, 1)?.RankOwnAttributes[0];
    if (!bonus) return "";
    const { name, value } = parseBonus(bonus);
    return `${I18N.getCfgString(name)}+${value}`;
  }

  c2sNormalMountUpgrade(type = 1) {
    return this.c2sMountUpgrade(this.getNormalMountId(this.MountMgr.MountTier), type);
  }

  isJuniorRed() {
    if (!this.isMountOPen()) return false;
    const { MountTier, MountLevel, MountLevelExp } = this.MountMgr;
    const row = ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(MountTier, MountLevel);
    const [cost] = parseItems(row?.LevelExp || row?.RankExp || "");
    if (!cost || row?.isMaxLevel) return false;
    return GameDataPlayer.getItemCount(cost.itemId) >= cost.count - MountLevelExp;
  }

  // Senior mounts

  /** Number of stars; 0 while the mount is locked. */
  private getStarCount(mountId: number) {
    return this.MountMgr.MountSkins.get(mountId)?.Level ?? 0;
  }

  /**
   * Returns the IDs of all senior mounts. Those that the player owns or has copies of come first, then by
   * quality and stars.
   */
  getMountSeniorSortList(): number[] {
    const ids = Object.keys(ConfigLoad.SeniorMountConfigData.getStarMap()).map(Number);
    const isHeld = (id: number) => this.getStarCount(id) > 0 || GameDataPlayer.getItemCount(id) > 0;
    const getQuality = (id: number) => this.getMountQuanlity(id) ?? 0;
    return ids.sort(
      (a, b) =>
        Number(isHeld(b)) - Number(isHeld(a)) ||
        getQuality(b) - getQuality(a) ||
        this.getStarCount(b) - this.getStarCount(a) ||
        a - b,
    );
  }

  isMountSeniorCanUpgrade(mountId: number): SeniorUpgrade {
    const stars = ConfigLoad.SeniorMountConfigData.getCfgByGroup(mountId);
    if (!stars) {
      Log.e(TAG, "no such senior mount:", mountId);
      return SeniorUpgrade.NoSuchMount;
    }
    const star = this.getStarCount(mountId);
    if (stars[star - 1]?.isMaxStarLevel) return SeniorUpgrade.HighestStar;
    const [cost] = parseItems(stars[star]?.UpgradeItem ?? "");
    const isReady = cost && GameDataPlayer.getItemCount(cost.itemId) >= cost.count;
    return isReady ? SeniorUpgrade.Ready : SeniorUpgrade.TooFewCopies;
  }

  isSeniorRed() {
    const getOwnedIds = () => this.MountMgr.MountSkins.keys().map(Number);
    return (
      this.isMountOPen() &&
      getOwnedIds().some((id) => this.isMountSeniorCanUpgrade(id) === SeniorUpgrade.Ready)
    );
  }

  // Slots for the skills of senior mounts, one for each type

  /** Skill type of a senior mount. Other mounts have none. */
  getMountEquipType(itemId: number): number | null {
    return ConfigLoad.SeniorMountConfigData.getCfgByGroup(itemId)?.[0]?.Type ?? null;
  }

  /** Unlocked mounts by the type of their skill. */
  getOwnTypeMount() {
    const byType: Record<number, number[]> = {};
    for (const id of this.getMountSeniorSortList()) {
      const type = this.getMountEquipType(id);
      if (type === null || this.getStarCount(id) === 0) continue;
      byType[type] ??= [];
      byType[type].push(id);
    }
    return byType;
  }

  /** ID of the mount in the slot, if there is one. */
  getBattleSkillByType(type: number): number | undefined {
    return this.MountMgr.BattleSkillMountGroupIds.get(type);
  }

  getBattleUnlockByType(type: number) {
    return SystemLock.isUnlock(SystemTargetType.MountSkillType + type);
  }

  getBattleDesUnlockByType(type: number) {
    return SystemLock.getDesc(SystemTargetType.MountSkillType + type);
  }

  /** Puts the mount into the slot for its type of skill. */
  equipMountSkill(mountId: number) {
    return sendRequest("Mount_Skill_Wear", { MountId: mountId });
  }

  /**
   * Empties a skill slot. Sends one request at a time, because a second one could remove a mount that was
   * chosen in the meantime.
   */
  unEquipMountSkill(type: number) {
    return sendRequestOnce("Mount_Skill_Unwear", { Type: type });
  }

  /** Whether an unlocked slot is empty although the player has a mount for it. */
  isBattleSkillRed() {
    if (!this.isMountOPen()) return false;
    const mounts = this.getOwnTypeMount();
    return MountConst.skillType.some(
      (type) => mounts[type] && this.getBattleUnlockByType(type) && !this.getBattleSkillByType(type),
    );
  }

  // The mount trial. The server simulates the whole fight, and the fight screen replays it round by round.

  /** The highest level of the trial that the player can select. */
  getDungeonMountLevel() {
    return GameDataPlayer.getGamePlayer().DungeonMgr.Records.get(TRIAL_ID) ?? 0;
  }

  /** The highest level of the trial that the player has won. */
  getDungeonMountMaxLevel() {
    return GameDataPlayer.getGamePlayer().DungeonMgr.MaxRecords.get(TRIAL_ID) ?? 0;
  }

  /** Rewards for winning a level of the trial. The first win pays more. */
  getRewardByLevel(level: number, isFirst = true) {
    const row = ConfigLoad.DungeonMountConfigData.getOne(level);
    const rewards = isFirst ? row?.MountFirstReward : row?.MountPassReward;
    return parseItems(rewards ?? "").map(({ itemId, count }) => ({
      index: ConfigLoad.ItemConfigData.getItemQuality(itemId),
      item: itemId,
      count,
    }));
  }

  /**
   * Starts a fight of the trial. Returns whether it has begun. A second tap in the meantime has no effect.
   */
  async requestFightRecord(level: number, callback: (step: TrialStep) => void = () => {}) {
    if (FightManager.isLoading) return false;
    if (ConfigLoad.DungeonListData.getNowCost(TRIAL_ID).ownCount <= 0)
      return rejectFight(TrialStep.NoTicket, "i18n_917", callback);
    const [captain] = GameDataPlayer.getGamePlayer().LineupMgr.get(TRIAL_ID)?.GloopIds.values() ?? [];
    if (!captain) return rejectFight(TrialStep.NoLineup, "i18n_10171", callback);
    const hasStarted = await runExclusively("mount trial", () => this.startFight(level, callback));
    return hasStarted ?? false;
  }

  private async startFight(level: number, callback: (step: TrialStep) => void) {
    callback(TrialStep.Requested);
    this.trial = undefined;
    // Read the line-up and the best level now, because the response updates the player's record.
    const blopInfo = getFighters();
    const isFirstFight = level > this.getDungeonMountMaxLevel();
    const { FightResult, FightInfo, FightEndTime } = await this.c2sMountJourneyFightResult(level);
    const rounds = parseRounds(FightInfo);
    if (!rounds) {
      Log.w(TAG, "the server sent no fight for level", level);
      return false;
    }
    this.bFighting = true;
    callback(TrialStep.Started);
    this.trial = { rounds, level, isFirstFight, isWon: FightResult === 1, blopInfo };
    rounds.begin({
      FightResult,
      FightEndTime,
      blopInfo,
      mainIdxs: GameDataLineup.getLineUpTypeIdxByType(TRIAL_ID, "top"),
      aidIdxs: GameDataLineup.getLineUpTypeIdxByType(TRIAL_ID, "aid"),
      level,
      rewards: this.getRewardByLevel(level, isFirstFight),
      isFirstFight,
    });
    return true;
  }

  c2sMountJourneyFightResult(level: number) {
    return sendRequest("MountJourneyFightResult", { DungeonMountLevel: level });
  }

  getFightBlopInfo() {
    return this.trial?.blopInfo;
  }

  get fightWin() {
    return this.trial?.isWon ?? false;
  }

  /** Counts the finished round. Returns whether it was the last one. */
  bFightEnd() {
    return this.trial?.rounds.endRound() ?? true;
  }

  /** Shows the outcome if the fight's own screen has failed to load. Otherwise, that screen shows it. */
  private onFightShown(type: number | undefined) {
    if (type === TRIAL_ID) this.fightEnd();
  }

  /** Called when the replay ends or is left. Shows the outcome. */
  fightEnd() {
    if (!this.bFighting || !this.trial) return;
    this.leaveFight();
    const { level, isFirstFight, isWon } = this.trial;
    // After a defeat, offer the highest level that the player can select, even if the lost one was lower.
    if (!isWon) return reopenWindow(true);
    openWindow("dungeon_result_window", {
      id: TRIAL_ID,
      lv: level,
      rewards: this.getRewardByLevel(level, isFirstFight),
      dest: isFirstFight ? "i18n_11892" : null,
      closeCallBack: () => reopenWindow(isFirstFight),
    });
  }

  /** Ends the fight without showing the outcome, for example when the player leaves the hall. */
  leaveFight() {
    this.bFighting = false;
    this.trial?.rounds.end();
  }
}

/** Whether an item is a mount, or food for the junior line. */
function isMountOrFood(itemId: number) {
  const item = GameDataGoods.getItemConfig(itemId);
  return item?.itemType === ItemType.Mount || item?.itemDetailType === ItemType.Mount;
}

function parsePoint(text: string): Point | null {
  if (!text) return null;
  const [x, y] = text.split(",").map((number) => Number.parseFloat(number) || 0);
  return { x, y: y ?? 0 };
}

function rejectFight(step: TrialStep, tip: string, callback: (step: TrialStep) => void) {
  callback(step);
  GF.showTip(tip);
  return false;
}

function getFighters() {
  const gloops = GameDataLineup.getLineByType(TRIAL_ID).filter(Boolean);
  return gloops.map((id) => {
    const { configData, ownData } = GameDataRole.getRoleAllDataById(id);
    const { noumenonId, roleName: name, quality } = configData ?? {};
    return { id, noumenonId, name, quality, lv: ownData?.Level, star: ownData?.Star };
  });
}

/**
 * Opens the trial's window again. With `selectsHighestLevel`, selects the highest level that the player can
 * select, otherwise the one selected before.
 */
function reopenWindow(selectsHighestLevel: boolean) {
  const selectedLv = selectsHighestLevel
    ? (ConfigLoad.DungeonListData.getDungeonLvById(TRIAL_ID) ?? 1)
    : null;
  if (selectedLv !== null) ConfigLoad.DungeonListData.saveSelectedLvById(TRIAL_ID, selectedLv);
  openWindow("mount_detail_window", { id: TRIAL_ID, selectedLv });
}

export const GameDataMount = new GameDataMountClass();

bus.setModule("GameDataMount", GameDataMount);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataMount: GameDataMountClass;
  }
}

regDebugList(
  [
    {
      title: "坐骑比例",
      callfunc() {
        ViewFactory.closeWindow("debug_window");
        openWindow("mount_shadow_debug_window");
      },
    },
  ],
  "i18n_11768",
);
