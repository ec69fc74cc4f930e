import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";

/** Content of a share. "#{userName}" in `shareContent` is replaced with the player's name. */
export interface ShareConfigInfo {
  sharePointId: string;
  shareSchemeId: string;
  shareContent: string;
  sharePicUrl: string;
  /** Relative probability among the entries of the same key. Default: 1. */
  weight?: number;
}

@regSysConfig("Propagater")
class ShareSwitches {
  /** Available shares, by the key of the occasion. */
  shareConfigs: Record<string, ShareConfigInfo[]> = {};
}

function pickByWeight(configs: ShareConfigInfo[]) {
  let weightLeft = Math.random() * configs.reduce((sum, { weight = 1 }) => sum + weight, 0);
  return configs.find(({ weight = 1 }) => {
    weightLeft -= weight;
    return weightLeft < 0;
  });
}

/** Chooses the image and text of a share from those in the operators' settings. */
class PropagaterClass {
  private configs: Record<string, ShareConfigInfo[]> | undefined;

  /** Loads the shares from the current settings. */
  getShareConfig() {
    this.configs = SystemInfo.shareConfigs;
  }

  /** Picks one share per key, at random by weight. Undefined until `getShareConfig` has been called. */
  getShareConfigInfoAutoWeight(): Record<string, ShareConfigInfo | undefined> | undefined {
    if (!this.configs) return undefined;
    return Object.fromEntries(
      Object.entries(this.configs).map(([key, configs]) => [key, pickByWeight(configs)]),
    );
  }
}

export const Propagater = new PropagaterClass();

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ShareSwitches {}
}
