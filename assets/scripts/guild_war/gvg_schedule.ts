import { Notifier } from "#scripts/client_core/events/notifier";
import { neighbour } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { type ActTime, GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum, GVGTimeNodeType, timeNodeIn } from "#scripts/game_data/rules/guild_war_rules";
import { ActivityTimeState, ActTimeType } from "#scripts/global/facts/game_enums";
import { GameEventType } from "#scripts/global/facts/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";

const TAG = "[GVG]";
const MONDAY = 1;
/** Seconds for which a phase announces its end. */
const LAST_CALL = 11;

/** A phase of the war as an event that begins and ends, in seconds. */
export type WarTime = ActTime & { startTs: number; duration: number; endTs: number };

const { Signup, Preview, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;

/** When the war is, and for whom. */
export abstract class WarSchedule {
  /** The phase that the map is in. */
  GvgTimeNodeType = Preview;
  /** For developers: the fighting never ends by the clock. */
  GVG_DEBUG_MODEL = false;
  /** Of this week. */
  private _timeNodeMap = { monday: 0, byType: new Map<GVGTimeNodeType, WarTime>() };
  /** For the rest of the run, once the player's server is known. */
  private _isServerOpen?: boolean;

  protected initSchedule() {
    messageManager.listen(ClientProtocols.GVGSettlement, this.onSettlement, this);
    Notifier.listen(GameEventType.POP_WINDOW_START, this.collectWindow, this);
  }

  convertTimeNode2ActTime(type: GVGTimeNodeType): WarTime | undefined {
    const monday = ServerTime.getWeekDayZeroTime(MONDAY).sec;
    if (this._timeNodeMap.monday !== monday) this._timeNodeMap = { monday, byType: new Map() };
    const known = this._timeNodeMap.byType.get(type);
    if (known) return known;
    const row = ConfigLoad.GVGTimeConfigData.getOne(type);
    if (!row) {
      Log.e(TAG, `GVG GetGVGTimeNode conf is null, gvgTimeType=${type}`);
      return undefined;
    }
    const node = { timeType: ActTimeType.BEGIN_END, ...timeNodeIn(monday, row) };
    this._timeNodeMap.byType.set(type, node);
    return node;
  }

  /** A number where the setting is one. */
  getGvgParamValue(key: GVGParamEnum): number | string | undefined {
    const value = ConfigLoad.GVGParamConfigData.getOne(key)?.Parameter;
    if (value === undefined) {
      Log.e(TAG, `getGvgParamValue key: ${key} is null`);
      return undefined;
    }
    const isText = key === GVGParamEnum.MARCH_SPEED_UP_COST || Number.isNaN(Number(value));
    return isText ? value : Number(value);
  }

  isServerOpen(): boolean {
    const { ServerId } = GameDataPlayer.getGamePlayer();
    if (!ServerId) return false;
    this._isServerOpen ??= this.isForServer(ServerId);
    return this._isServerOpen;
  }

  private isForServer(id: number) {
    const [lowest, highest] = String(this.getGvgParamValue(GVGParamEnum.OPEN_SERVER_IDS) ?? "").split(",");
    return Number(lowest) <= id && id <= Number(highest);
  }

  isRunning(type: GVGTimeNodeType) {
    const node = this.convertTimeNode2ActTime(type);
    return node !== undefined && GetTimeCmpInfoWithActTime(node).state === ActivityTimeState.running;
  }

  /** From the preview to the end, both moments included. */
  isWarEvening(now = ServerTime.getServerTime()) {
    const [start, end] = [Preview, GVGEnd].map((type) => this.convertTimeNode2ActTime(type)?.startTs);
    return start !== undefined && end !== undefined && start <= now && now <= end;
  }

  // On the map

  protected updatePhase() {
    const now = ServerTime.getServerTime();
    const phase = [Preview, Safe, Scuffle].find(
      (type) => now < (this.convertTimeNode2ActTime(type)?.endTs ?? 0),
    );
    if (phase) {
      const { endTs = 0 } = this.convertTimeNode2ActTime(phase) ?? {};
      if (endTs - now < LAST_CALL) Notifier.trigger(GameEventType.GVG_ACT_TIME_TEN_TIP);
      this.enterPhase(phase);
    } else if (this.GVG_DEBUG_MODEL) this.GvgTimeNodeType = Scuffle;
    else if (now > (this.convertTimeNode2ActTime(GVGEnd)?.startTs ?? 0)) this.enterPhase(GVGEnd);
  }

  private enterPhase(phase: GVGTimeNodeType) {
    if (this.GvgTimeNodeType === phase) return;
    this.GvgTimeNodeType = phase;
    Notifier.trigger(GameEventType.GVG_ACT_TIME_UPDATE);
  }

  private onSettlement() {
    this.GvgTimeNodeType = GVGEnd;
    Notifier.trigger(GameEventType.GVG_ACT_TIME_UPDATE);
  }

  // At a login

  /** During the sign-up everybody in a guild is reminded, on the evening itself those who have signed up. */
  async tryToPopGvgTip(): Promise<boolean> {
    const { GuildManager } = GameDataPlayer.getGamePlayer();
    if (!this.isServerOpen() || GuildManager?.GuildId <= 0) return false;
    if (!ConfigLoad.GVGParamConfigData.getOne(GVGParamEnum.PVP_GAME_POP_WINDOW)?.Parameter) return false;
    const isSignUp = this.isRunning(Signup);
    if (!isSignUp && !this.isWarEvening()) return false;
    const guild = neighbour("GuildManager");
    if (guild && !guild.gameGuildInfo) await guild.c2sGetMyGuildData();
    return isSignUp || Boolean(guild?.isSelfGvgSignUpTimeValid());
  }

  async collectWindow() {
    const show = await this.tryToPopGvgTip();
    const popCallback = () => openWindow("gvg_pop_window");
    Notifier.trigger(GameEventType.POP_WINDOW_COLLECT, { type: "guildwar", show, popCallback });
  }
}
