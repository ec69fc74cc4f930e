import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

@regSysConfig("NewVersionData")
class NewVersionSettings {
  /** Row of `VersionUpdateConfigData` for the newest version of the app. */
  newVersionReward = 22;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends NewVersionSettings {}
}

/** Key of the stored version for which the player has claimed the reward. */
const CLAIMED_VERSION_KEY = 3;

/** Whether the player's app is up to date, and the reward for updating it. */
class NewVersionDataClass {
  isOpen() {
    return SystemLock.isUnlock(SystemTargetType.VersionUpdate);
  }

  getLatestConfig() {
    return ConfigLoad.VersionUpdateConfigData?.getOne(SystemInfo.newVersionReward || 0);
  }

  /** Returns the version for which the player has claimed the reward, or 0 if there is none. */
  getServerVersion() {
    return GameDataPlayer.getGamePlayer().PersistDataManager.get(CLAIMED_VERSION_KEY)?.CurrValue ?? 0;
  }

  getAppVersion() {
    return Number.parseInt(SystemInfo.appVersion, 10) || 0;
  }

  isNewVersion() {
    return this.isOpen() && this.getAppVersion() < this.newestVersion;
  }

  canGetNewVerReward() {
    const { newestVersion } = this;
    return this.isOpen() && this.getAppVersion() === newestVersion && this.getServerVersion() < newestVersion;
  }

  /** Claims the reward. Returns whether that worked. */
  async getNewVersionReward() {
    const response = await sendRequestOnce("GetVersionRewards", { version: this.getAppVersion() });
    if (!response || response.Code) return false;
    this.showReward();
    return true;
  }

  getRewards() {
    const entries = this.getLatestConfig()?.reward.split(";") ?? [];
    return entries.map((entry) => {
      const [item, count] = entry.split(",").map((part) => Number.parseInt(part, 10));
      return { item, count };
    });
  }

  showReward() {
    const rewards = this.getRewards();
    if (rewards.length > 0) openWindow("reward_show_window", { rewards });
  }

  private get newestVersion() {
    return this.getLatestConfig()?.ID ?? 0;
  }
}

export const NewVersionData = new NewVersionDataClass();
