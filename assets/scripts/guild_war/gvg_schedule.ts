import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { ActTime } from "#scripts/game_data/rules/event_times";
import { GVGParamEnum, GVGTimeNodeType, getTimeNode } from "#scripts/game_data/rules/guild_war_rules";
import { ActivityTimeState, ActTimeType } from "#scripts/global/definitions/game_enums";
import { getWarSetting } from "./gvg_settings";

const MONDAY = 1;

/**
 * Times of a phase of the war, in seconds. They have the form of an event's times, so that the same functions
 * can read them.
 */
export type WarTime = ActTime & { startTs: number; duration: number; endTs: number };

/** Times of the weekly war, and the servers that take part. */
export class WarSchedule {
  /** Phases in the week that begins on `monday`. */
  private _timeNodeMap = { monday: 0, byType: new Map<GVGTimeNodeType, WarTime>() };
  /** Whether the player's server takes part in the war. Cached once the server is known. */
  private _isServerOpen?: boolean;

  convertTimeNode2ActTime(type: GVGTimeNodeType): WarTime | undefined {
    const monday = ServerTime.getWeekDayZeroTime(MONDAY).sec;
    if (this._timeNodeMap.monday !== monday) this._timeNodeMap = { monday, byType: new Map() };
    const existing = this._timeNodeMap.byType.get(type);
    if (existing) return existing;
    const row = ConfigLoad.GVGTimeConfigData.getOne(type);
    if (!row) {
      Log.e("[GVG]", `GVG GetGVGTimeNode conf is null, gvgTimeType=${type}`);
      return undefined;
    }
    const node = { timeType: ActTimeType.BEGIN_END, ...getTimeNode(monday, row) };
    this._timeNodeMap.byType.set(type, node);
    return node;
  }

  isServerOpen(): boolean {
    const { ServerId } = GameDataPlayer.getGamePlayer();
    if (!ServerId) return false;
    this._isServerOpen ??= isForServer(ServerId);
    return this._isServerOpen;
  }

  isRunning(type: GVGTimeNodeType) {
    const node = this.convertTimeNode2ActTime(type);
    return node !== undefined && GetTimeCmpInfoWithActTime(node).state === ActivityTimeState.running;
  }

  /** Whether the war is on, from the preview to the end (both inclusive). */
  isWarEvening() {
    const now = ServerTime.getServerTime();
    const [start, end] = [GVGTimeNodeType.Preview, GVGTimeNodeType.GVGEnd].map(
      (type) => this.convertTimeNode2ActTime(type)?.startTs,
    );
    return start !== undefined && end !== undefined && start <= now && now <= end;
  }
}

function isForServer(id: number) {
  const [lowest, highest] = String(getWarSetting(GVGParamEnum.OPEN_SERVER_IDS) ?? "").split(",");
  return Number(lowest) <= id && id <= Number(highest);
}
