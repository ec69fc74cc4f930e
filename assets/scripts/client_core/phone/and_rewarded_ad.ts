import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { Timer } from "#scripts/client_core/time/timer";
import { callHost } from "./and_bridge";
import { RewardedAdManagerInterface, type RewardedAdOptions } from "./frame_rewarded_ad";

/** Error code if no video can be shown. */
const NO_VIDEO = 1;

/**
 * Seconds after which a video that hasn't ended counts as unavailable. The timer is paused while a video
 * covers the game.
 */
const TIMEOUT_SECONDS = 90;

/** Rewarded videos of the phone app, one at a time. */
export class andRewardedAdManager extends RewardedAdManagerInterface {
  /** Callbacks of the video that is being shown. */
  private currentAd: RewardedAdOptions | undefined;

  override load() {
    Log.d("RewardedAdManager load error!");
  }

  override again() {
    this.load();
  }

  override show(options: RewardedAdOptions) {
    if (this.currentAd) return options.error?.(NO_VIDEO);
    this.currentAd = options;
    callHost("showAD", "show");
    core.AudioHelper.pauseMusicURL();
    Timer.setTimer(this, this.onNoVideo, TIMEOUT_SECONDS, 0);
  }

  override onRewardCallback(result: { code: number | string }) {
    Log.d("ad_mob 回调类型", typeof result);
    Log.d("ad_mob 广告回调", result);
    const ad = this.end();
    // Compare strings, because an empty code would be 0 as a number.
    if (String(result?.code) === "0") ad?.success?.();
    else ad?.failed?.();
  }

  private onNoVideo() {
    this.end()?.error?.(NO_VIDEO);
  }

  /**
   * Ends the current video and returns its callbacks. The callbacks are cleared first, since they may show
   * the next video immediately.
   */
  private end() {
    core.AudioHelper.resumeMusicURL();
    Timer.cancelTimer(this, this.onNoVideo);
    const { currentAd } = this;
    this.currentAd = undefined;
    return currentAd;
  }
}
