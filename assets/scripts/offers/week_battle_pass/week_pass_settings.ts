import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("TenThousandDraw")
class WeekPassSettings {
  /** Whether the icon of the daily tasks also leads to the week pass, and shows its badge. */
  smod_week_battle_pass = true;
}

@regEvent("WEEK_BATTLE_PASS_EVENT")
class WeekPassEvents {
  /** The score, the purchase or the claims have changed. */
  WEEK_BATTLE_PASS_UPDATE: EventName;
  WEEK_BATTLE_PASS_UPDATE_TIME: EventName;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends WeekPassSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends WeekPassEvents {}
}
