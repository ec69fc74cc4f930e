import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import type { Rewards } from "#scripts/global/items/reward_entry";

@regSysConfig("RoleTemple")
class TempleSettings {
  /** The temple is there. */
  RoleTemple = 1;
}

@regEvent("RoleTempleEvent")
class TempleEvents {
  /** Other fragments are chosen, or none any more. */
  ROLETEMPLE_SELECT_UPDATE: EventName<[]>;
  /** The bar of a gloop has moved. */
  ROLETEMPLE_INJECT_UPDATE: EventName<[gloopId: number]>;
  /** The player holds more or fewer fragments that the temple takes. */
  ROLETEMPLE_FRAGMENT_UPDATE: EventName<[fragmentId: number]>;
  /** A gloop has come. */
  ROLETEMPLE_SUMMON: EventName<[rewards: Rewards]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TempleSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TempleEvents {}
}
