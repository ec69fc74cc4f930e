import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SubscribeIds } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { sendRequest } from "#scripts/protocol/send_request";

/** First version of the app that supports notifications. */
const FIRST_APP_VERSION = 22;
/** Added to the notification IDs on the Byte platform. */
const BYTE_PLATFORM_ID_OFFSET = 10_000;

/** The player's permanent decision about a notification, as reported by the platform. */
enum PermanentDecision {
  Refused = 0,
  Allowed = 1,
}

/**
 * Notifications that the server sends while the player is away. Each is on or off in the player's record;
 * this class requests the platform's permission and reports the result to the server.
 */
export class GameDataSubscribeClass {
  /**
   * The player's permanent decisions, by `TemplateID` of the notification. Undefined if the player hasn't
   * made one.
   */
  always: Record<string, PermanentDecision | undefined> = {};

  init() {
    register_handler("GamePlayer", "subscribeMgr", (_player, id) =>
      Notifier.trigger(GameEventType.SUBSCRIBE_STATE, Number(id)),
    );
  }

  // Good moments to offer a notification

  subSettle() {
    this.offer(SubscribeIds.settle);
  }

  subMine() {
    this.offer(SubscribeIds.mining);
  }

  subReserch() {
    this.offer(SubscribeIds.research);
  }

  subArena() {
    if (!core.Frame.IsBytePlatform()) this.offer(SubscribeIds.arena);
  }

  subGuild() {
    this.offer(SubscribeIds.guild);
  }

  subMeatRob() {
    this.offer(SubscribeIds.meatRob1, SubscribeIds.meatRob2, SubscribeIds.meatRob3);
  }

  subTeam() {
    this.offer(SubscribeIds.team1, SubscribeIds.team2, SubscribeIds.team3);
  }

  subMeatFinish() {
    this.offer(SubscribeIds.meatFinish);
  }

  subFarm() {
    this.offer(SubscribeIds.farm1, SubscribeIds.farm2);
  }

  private offer(...ids: number[]) {
    this.subs(this.adKey(ids));
  }

  // State

  /** Returns the IDs that the platform uses for these notifications. */
  adKey(ids: readonly number[]) {
    return core.Frame.IsBytePlatform() ? ids.map((id) => id + BYTE_PLATFORM_ID_OFFSET) : [...ids];
  }

  getSubObj(id: number) {
    return GameDataPlayer.getGamePlayer().subscribeMgr.get(id);
  }

  /** Whether the notification is on; undefined while the operators have disabled notifications. */
  isOpen(id: number) {
    return SystemInfo.subOpen ? this.getSubObj(id)?.state === 1 : undefined;
  }

  /**
   * Loads the player's permanent decisions. In the app, also turns on all notifications the first time, if
   * the player already allows them.
   */
  updateAlways() {
    if (!SystemInfo.subOpen) return;
    const isNative = core.Frame.IsNativePlatform();
    if (isNative && Number.parseInt(SystemInfo.appVersion, 10) < FIRST_APP_VERSION) {
      SystemInfo.subOpen = 0;
      return;
    }
    const rows = Object.values(ConfigLoad.SubscribeConfigData.getAll());
    const ids = rows.map((row) => row.ID);
    core.Frame.getSubAlwaysState(
      rows.map((row) => row.TemplateID),
      (states: Record<string, PermanentDecision>) => {
        this.always = states;
      },
    );
    const [first] = ids;
    if (!isNative || !first || this.getSubObj(first)) return;
    const report = (State: number) => State && sendRequest("ReportSubscribeMulti", { Id: ids, State });
    core.Frame.setSubMessage([], report, false);
  }

  // Changes

  /** Turns several notifications on or off, which the player sees as a single notification. */
  switch(ids: readonly number[]) {
    if (!SystemInfo.subOpen) return;
    if (this.isOpen(ids[0])) this.unSubs(ids);
    else this.subs(ids, false, true);
  }

  /**
   * Requests permission for notifications. `isOffer` means that the player didn't ask for them. The game then
   * waits between two offers: a week, or minutes if the player always allows them.
   */
  subs(ids: readonly number[], isOffer = true, mayPrompt = false) {
    const rows = ids
      .map((id) => ConfigLoad.SubscribeConfigData.getOne(id))
      .filter((row) => row !== undefined);
    if (!SystemInfo.subOpen || rows.length < ids.length) return;
    const [firstRow] = rows;
    const always = this.always[firstRow.TemplateID];
    const lastChoice = this.getSubObj(firstRow.ID);
    if (lastChoice && isOffer) {
      const period = always === PermanentDecision.Allowed ? firstRow.TimePeriod2 : firstRow.TimePeriod1;
      if (ServerTime.getServerTimeMS() < lastChoice.lastPopup + period * TIME_ONE_MIN_MSEC) return;
    } else if (lastChoice && always === PermanentDecision.Refused) {
      GF.showTip("i18n_1160");
      return;
    }
    this.reqSub(
      rows.map((row) => row.TemplateID),
      ids,
      mayPrompt,
    );
  }

  unSub(id: number) {
    void sendRequest("ReportSubscribe", { Id: id, State: 0 });
  }

  unSubs(ids: readonly number[]) {
    for (const id of ids) this.unSub(id);
  }

  /**
   * Requests the platform's permission, and reports the result to the server. Some platforms refuse without
   * calling back. Then nothing is reported.
   */
  reqSub(templates: readonly string[], ids: number | readonly number[], mayPrompt: boolean) {
    const report = (State: number) => {
      for (const Id of [ids].flat()) void sendRequest("ReportSubscribe", { Id, State });
    };
    core.Frame.setSubMessage(templates, report, mayPrompt);
  }
}

export const GameDataSubscribe = new GameDataSubscribeClass();

bus.setModule("gamedata_subscribe", GameDataSubscribe);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_subscribe: GameDataSubscribeClass;
  }
}
