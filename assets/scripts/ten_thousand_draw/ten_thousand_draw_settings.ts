import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("TenThousandDraw")
class TenThousandDrawSettings {
  /** Whether the hall has an icon for the event. */
  smod_ten_thousand_draw = true;
}

@regEvent("TenThousandDraw")
class TenThousandDrawEvents {
  TEN_THOUSAND_DRAW_TIME_UPDATE: EventName;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TenThousandDrawSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TenThousandDrawEvents {}
}
