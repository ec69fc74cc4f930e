import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { callHost } from "./and_bridge";
import { RewardedAdManagerInterface, type RewardedAdOptions } from "./frame_rewarded_ad";

/** Rewarded videos of the phone app, one at a time. */
export class andRewardedAdManager extends RewardedAdManagerInterface {
  /** Whoever waits for the video that is on the screen. */
  private waiting: RewardedAdOptions | undefined;

  override load() {
    Log.d("RewardedAdManager load error!");
  }

  override again() {
    this.load();
  }

  override show(options: RewardedAdOptions) {
    if (this.waiting) return options.failed?.();
    this.waiting = options;
    callHost("showAD", "show");
    core.AudioHelper.pauseMusicURL();
  }

  override onRewardCallback(result: { code: number | string }) {
    Log.d("ad_mob 回调类型", typeof result);
    Log.d("ad_mob 广告回调", result);
    core.AudioHelper.resumeMusicURL();
    const waiting = this.waiting;
    // Before it hears: it may want to show the next one at once.
    this.waiting = undefined;
    // Not as a number: an empty code would be 0.
    if (String(result?.code) === "0") waiting?.success?.();
    else waiting?.failed?.();
  }
}
