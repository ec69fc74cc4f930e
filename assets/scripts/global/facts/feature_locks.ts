import { core } from "#scripts/client_core/modules/core_module";

/** Which features a player may use yet; it loads with the data managers. */
interface FeatureLocks {
  isUnlock(key: string): boolean;
  /** The text key of what is missing. */
  getDesc(key: string): string;
}

export const featureLocks = () => core.getModule("SystemLock", false) as FeatureLocks | undefined;
