import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { MountConst, MountFacts } from "#scripts/commons/stars/mount_facts";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { parseItems } from "#scripts/game_data/tables/items";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import "./mount_events";

/** Whether a senior mount can get its next star, or why not. */
export enum SeniorUpgrade {
  Ready = 0,
  NoSuchMount = 1,
  HighestStar = 10,
  TooFewCopies = 100,
}

/** The player's mounts: what they can upgrade, and which mounts fill the skill slots. */
export class OwnedMounts extends MountFacts {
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

  isJuniorRed() {
    if (!this.isMountOPen()) return false;
    const { MountTier, MountLevel, MountLevelExp } = this.MountMgr;
    const row = ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(MountTier, MountLevel);
    const [cost] = parseItems(row?.LevelExp || row?.RankExp || "");
    if (!cost || row?.isMaxLevel) return false;
    return GameDataPlayer.getItemCount(cost.itemId) >= cost.count - MountLevelExp;
  }

  // Senior mounts

  isMountSeniorCanUpgrade(mountId: number): SeniorUpgrade {
    const stars = ConfigLoad.SeniorMountConfigData.getCfgByGroup(mountId);
    if (!stars) {
      Log.e("[GameDataMount]", "no such senior mount:", mountId);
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

  /** Number of stars; 0 while the mount is locked. */
  private getStarCount(mountId: number) {
    return this.MountMgr.MountSkins.get(mountId)?.Level ?? 0;
  }

  // Skill slots, one for each type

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

  /** Whether an unlocked slot is empty although the player has a mount for it. */
  isBattleSkillRed() {
    if (!this.isMountOPen()) return false;
    const mounts = this.getOwnTypeMount();
    return MountConst.skillType.some(
      (type) => mounts[type] && this.getBattleUnlockByType(type) && !this.getBattleSkillByType(type),
    );
  }
}
