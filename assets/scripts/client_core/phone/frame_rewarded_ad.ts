import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { createUnsupportedService } from "./unsupported_service";

const TAG = "[RewardedAdManagerInterface]";

/** Exactly one of the three callbacks is called. */
export interface RewardedAdOptions {
  success?(): void;
  failed?(): void;
  error?(code: number): void;
}

/** Base class for rewarded videos. Used unchanged on platforms that offer none. */
export class RewardedAdManagerInterface extends createUnsupportedService(TAG, ["preload"]) {
  constructor() {
    super();
    core.setModule("RewardedAdManager", this);
  }

  load() {
    Log.ni(TAG, "load");
  }

  again() {
    Log.ni(TAG, "again");
  }

  show(_options: RewardedAdOptions) {
    Log.ni(TAG, "show");
  }

  onRewardCallback(_result: { code: number | string }) {}
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    RewardedAdManager: RewardedAdManagerInterface;
  }
}
