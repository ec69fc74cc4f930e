import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { providers } from "#scripts/global/definitions/providers";
import "#scripts/client_core/phone/share";
import { findLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import type { ADSInfo } from "#scripts/entity/ad_records";
import { register_map_hander } from "#scripts/entity/watchers";
import { Const } from "#scripts/global/definitions/const2";
import { REWARDTYPE } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { CONNECTION_LOST, sendRequest } from "#scripts/protocol/send_request";
import { ConfigLoad } from "./config_load";
import { GameDataPlayer } from "./gamedata_player";

@regSysConfig("ButtonEventBehavior")
class AdSettings {
  /** Whether all rewards are given without a video or a share. */
  freedReceive = true;
  /**
   * Seconds between two checks whether the player is logged in again after a video or share. 0 turns the wait
   * off.
   */
  adRewardRetry = 2;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AdSettings {}
}

/** State of the button for an ad placement. */
export interface AdStatus {
  type: REWARDTYPE;
  /** Number of rewards today; -1 if they aren't counted. */
  cnt: number;
  totalCnt: number;
  maxCnt: number;
  /** Milliseconds until the next reward. */
  leftTime: number;
  /** Whether the reward is given without a video. */
  freeTag: boolean;
}

type RewardResponse = ResponseFields<typeof ClientProtocols.ADSGetReward>;

/** Text for the player about why there is no reward; undefined to show none. */
type Refusal = string | undefined;

/** Slot of the ad records in `GameADSManager`. */
const AD_INFOS_SLOT = 1;
/** Error code of a video: the phone's video component is newer than the game. */
const OUTDATED_APP_CODE = 1005;

const report = (adid: number, stage: string) => GALog.ga(GAEvent.ad_reward, { adid, stage });

/** Rewards for videos and shares: checks, the video or share itself, and the claim. */
class ButtonEventBehavior {
  /** Set by the event that makes all rewards free for a week. */
  isFreeAdWeekOpen = false;
  /**
   * Whether the last check found that all of today's rewards were already claimed. Always false without
   * `checkLimit`. Sharing still works, but gives nothing.
   */
  private _limitShare = false;

  constructor() {
    register_map_hander("GameADSManager", AD_INFOS_SLOT, (_infos, id, _before, adsInfo) => {
      Notifier.trigger(GameEventType.ADSINFO_UPDATE, { id: Number(id), adsInfo });
    });
  }

  bActivitedFreeAD() {
    const card = (SystemInfo as { ADPrivilege?: number }).ADPrivilege ?? -1;
    return (
      GameDataPlayer.getItem(Const.ITEMS.FREE_AD) !== undefined ||
      Boolean(SystemInfo.freedReceive) ||
      (card > -1 && providers.hasPrivilegeCard(card)) ||
      this.isFreeAdWeekOpen
    );
  }

  getBtnAdStatus(id: number): AdStatus {
    const status: AdStatus = {
      type: REWARDTYPE.NONE,
      cnt: -1,
      totalCnt: 0,
      maxCnt: -1,
      leftTime: 0,
      freeTag: this.bActivitedFreeAD(),
    };
    const row = ConfigLoad.ADSConfigData?.getOne(id);
    if (!row?.ADSModel) return status;
    const info: ADSInfo | undefined = GameDataPlayer.getGamePlayer().ADSManager.ADSInfos.get(id);
    status.type = row.ADSModel;
    status.totalCnt = info?.Times ?? 0;
    if (row.coolTime > 0 && info) {
      const elapsedMs = ServerTime.getServerTimeMS() - info.LastTime;
      status.leftTime = Math.max(0, row.coolTime * 1000 - elapsedMs);
    }
    if (row.times !== 0) {
      status.maxCnt = row.times;
      const isStale = SystemInfo.adCrossDayCheck && info && !TimeUtils.isSinceReset(info.LastTime);
      status.cnt = isStale ? 0 : (info?.DayTimes ?? 0);
    }
    return status;
  }

  /**
   * Whether the player can go on to the video or share. Checks with the server first, so that no player
   * watches a video in vain. With `checkLimit`, also true once all of today's rewards were claimed: see
   * `_limitShare`.
   */
  async checkAdBtn(id: number, checkLimit = false) {
    const { cnt, maxCnt } = this.getBtnAdStatus(id);
    this._limitShare = checkLimit && maxCnt >= 0 && cnt >= maxCnt;
    if (this._limitShare) return true;
    const { ADSType, result } = await sendRequest("ADSCheck", { ADSType: id });
    return ADSType === id && Boolean(result);
  }

  /**
   * Handles a tap on the button of an ad placement. Resolves with the reward, or with undefined if none is
   * due. Rejects with the text for the player, or with undefined.
   */
  async btnClickEvent(
    id: number,
    argument = 0,
    shareKey?: string,
    checkLimit = false,
  ): Promise<RewardResponse | undefined> {
    report(id, GAPropValue.start);
    if (!(await this.checkAdBtn(id, checkLimit))) {
      report(id, "checkFail");
      return refuse();
    }
    const model = ConfigLoad.ADSConfigData.getOne(id)?.ADSModel;
    const isFree =
      SystemInfo.freedReceive || (SystemInfo.freedReceiveExcludeAd && model !== REWARDTYPE.VIDEO);
    if (isFree && !this._limitShare) return this.receiveReward(id, argument);
    switch (model) {
      case REWARDTYPE.NONE:
        return undefined;
      case REWARDTYPE.VIDEO:
        return this.rewardVideoShow(id, argument);
      case REWARDTYPE.SHARE:
        return this.shareAllShow(id, argument, shareKey);
      case REWARDTYPE.SHARE_GROUP:
        return this.shareGroupShow(id, argument);
      case REWARDTYPE.SHARE_FRIEND:
        return this.shareFriendShow(id, argument);
      default:
        return refuse(`id: ${id} is invalid!`);
    }
  }

  async receiveReward(id: number, argument = 0, isEarned = false): Promise<RewardResponse> {
    const fields = { ADSType: id, argument_1: argument };
    const { totalCnt } = this.getBtnAdStatus(id);
    // Without a connection, the settings may allow keeping the claim until the next login.
    const isDelayed = !core.TCP.isOpened() && Boolean(SystemInfo.cacheMsgOnSocketUnavailable);
    const response = await (isDelayed ? claimLater(fields) : sendRequest("ADSGetReward", fields));
    if (isEarned && response.Code === CONNECTION_LOST && !core.LoginManager.isContentServer) {
      await waitUntilInGame();
      // The connection was lost during the video. Claim again, unless the reward was counted anyway and came
      // with the login.
      if (this.getBtnAdStatus(id).totalCnt === totalCnt) return this.receiveReward(id, argument, isEarned);
    }
    if (response.Code) return refuse();
    const freeWeek = findLateEvent("FREE_ADS_WEEK");
    if (this.isFreeAdWeekOpen && freeWeek) Notifier.trigger(freeWeek, id);
    return response;
  }

  private async rewardVideoShow(id: number, argument: number) {
    if (this.bActivitedFreeAD()) return this.receiveReward(id, argument);
    await watchVideo(id);
    await waitUntilInGame();
    return this.receiveReward(id, argument, SystemInfo.adRewardRetry > 0);
  }

  private async shareAllShow(id: number, argument: number, shareKey?: string) {
    const isUnrewarded = this._limitShare;
    const isShared = await new Promise<boolean>((resolve) => {
      core.Share.start({ shareKey, success: () => resolve(true), fail: () => resolve(false) });
    });
    if (!isShared) return refuse("i18n_12693");
    return isUnrewarded ? undefined : this.receiveReward(id, argument);
  }

  private shareGroupShow(id: number, argument: number) {
    return this.pretendToShare(id, argument);
  }

  private shareFriendShow(id: number, argument: number) {
    return this.pretendToShare(id, argument);
  }

  /** Gives the reward at random, because no supported platform reports whether anybody has seen the share. */
  private async pretendToShare(id: number, argument: number) {
    await scheduler.wait(1);
    return Math.random() >= 0.5 ? this.receiveReward(id, argument) : refuse("i18n_12693");
  }
}

const refuse = (reason?: string): Promise<never> => Promise.reject(reason satisfies Refusal);

/**
 * Claims a reward after the next login. `sendRequest` would give up immediately, because the connection is
 * lost.
 */
const claimLater = (fields: { ADSType: number; argument_1: number }) =>
  new Promise<RewardResponse>((resolve) => {
    messageManager.request(ClientProtocols.ADSGetReward, fields, resolve);
  });

function watchVideo(id: number) {
  return new Promise<void>((resolve, reject) => {
    const fail = (reason: Refusal) => {
      report(id, GAPropValue.failed);
      reject(reason);
    };
    core.RewardedAdManager.show({
      success() {
        report(id, GAPropValue.success);
        // After a player's first ad, the hall offers the card that removes ads.
        const { Level, Count } = GameDataPlayer.getGamePlayer().BlessMgr.Vip;
        if (Level === 0 && Count === 0) Notifier.trigger(GameEventType.SHOW_FREE_AD);
        resolve();
      },
      failed: () => fail("i18n_11854"),
      error(code) {
        if (code === OUTDATED_APP_CODE) fail("广告组件有更新，请重启更新客户端");
        else fail(code ? "i18n_12327" : undefined);
      },
    });
  });
}

/** Shows why `btnClickEvent` gave no reward. By default, only if no other message is visible. */
export function showRefusal(reason: unknown, isForced = false): undefined {
  if (reason) GF.showTip(String(reason), isForced);
}

/**
 * Waits until the player is in the game again, because the connection may be lost during a video or share.
 */
export async function waitUntilInGame() {
  const { adRewardRetry } = SystemInfo;
  if (adRewardRetry <= 0) return;
  while (!core.LoginManager.isContentServer) {
    Log.d("ad", "断网重试广告发奖");
    await scheduler.wait(adRewardRetry);
  }
  Log.d("ad", "广告发奖");
}

export const ButtonEventInterface = new ButtonEventBehavior();

bus.setModule("ButtonEventInterface", ButtonEventInterface);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ButtonEventInterface: ButtonEventBehavior;
  }
}
