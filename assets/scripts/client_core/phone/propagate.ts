import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";

/** What a share shows; "#{userName}" in the title becomes the player's name. */
export interface ShareConfigInfo {
  sharePointId: string;
  shareSchemeId: string;
  shareContent: string;
  sharePicUrl: string;
  /** How often it is picked, beside the others of its key; 1 when absent. */
  weight?: number;
}

@regSysConfig("Propagater")
class ShareSwitches {
  /** What can be shared, by the key of the occasion. */
  shareConfigs: Record<string, ShareConfigInfo[]> = {};
}

function pick(configs: ShareConfigInfo[]) {
  let left = Math.random() * configs.reduce((sum, { weight = 1 }) => sum + weight, 0);
  return configs.find(({ weight = 1 }) => {
    left -= weight;
    return left < 0;
  });
}

/** Chooses the pictures and words of a share from those that the operators wrote. */
class PropagaterClass {
  private configs: Record<string, ShareConfigInfo[]> | undefined;

  /** Takes the configurations as they are now. */
  getShareConfig() {
    this.configs = SystemInfo.shareConfigs;
  }

  /** One for each key, picked by weight. Nothing before they were asked for. */
  getShareConfigInfoAutoWeight(): Record<string, ShareConfigInfo | undefined> | undefined {
    if (!this.configs) return undefined;
    return Object.fromEntries(Object.entries(this.configs).map(([key, configs]) => [key, pick(configs)]));
  }
}

export const Propagater = new PropagaterClass();

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ShareSwitches {}
}
