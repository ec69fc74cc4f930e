import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { SubscribeIds } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GuildData } from "./guild_data";

const MONDAY = 1;

/** Sign-up of the guild's members for this week's war. */
export abstract class GuildWarSignUp extends GuildData {
  getGuildTotalFp() {
    return this.memberList.reduce((sum, { Fp }) => sum + (Fp || 0), 0);
  }

  /** Time of the player's last sign-up, in milliseconds; 0 if there was none. */
  getSelfGVGSignupTime() {
    return this.ownMember?.MemGVGSignupTime ?? 0;
  }

  isSelfGvgSignUpTimeValid() {
    return this.isThisWeek(this.getSelfGVGSignupTime());
  }

  getGvgSignCnt() {
    return this.memberList.filter(({ MemGVGSignupTime }) => this.isThisWeek(MemGVGSignupTime)).length;
  }

  /** Whether a sign-up is for this week's war. `signUp` is a timestamp in milliseconds. */
  isThisWeek(signUp: number) {
    return signUp >= ServerTime.getWeekDayZeroTime(MONDAY).msec;
  }

  /** Signs up for the war. Calls back even if the server refuses, but only once for repeated taps. */
  async c2sGVGSignUp(callback: (response: ResponseFields<typeof ClientProtocols.GVGSignUp>) => void) {
    const response = await sendRequestOnce("GVGSignUp");
    if (!response) return;
    callback(response);
    Notifier.trigger(GameEventType.GVG_ACT_TIME_UPDATE);
  }

  async c2sGVGGetEnemy(callback: (response: ResponseFields<typeof ClientProtocols.GVGGetEnemy>) => void) {
    callback(await sendRequest("GVGGetEnemy"));
  }

  /** Offers to notify the player when the war begins. */
  checkGVGSubscribe() {
    const subscriptions = getFeature("gamedata_subscribe");
    if (!SystemInfo.showGVGSubscribe || subscriptions.isOpen(SubscribeIds.guild)) return;
    const accept = () => {
      Notifier.listen(GameEventType.SUBSCRIBE_STATE, this.onSubscribed, this, true);
      subscriptions.switch(subscriptions.adKey([SubscribeIds.guild]));
    };
    openWindow("msg_box_window", {
      content: "i18n_8000762",
      showCancel: false,
      btns: [{ content: "i18n_8000763", callback: accept }],
    });
  }

  private onSubscribed() {
    GF.showTip("i18n_8001014");
    void sendRequest("GVGSubScribe");
  }

  private get memberList() {
    return this.gameGuildInfo?.Members.values() ?? [];
  }
}
