import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import type { Rewards } from "#scripts/global/items/reward_entry";

@regSysConfig("RoleTemple")
class TempleSettings {
  /** Whether the temple is available. */
  RoleTemple = 1;
}

@regEvent("RoleTempleEvent")
class TempleEvents {
  /** The selection of fragments has changed. */
  ROLETEMPLE_SELECT_UPDATE: EventName;
  /** The progress of a gloop has changed. */
  ROLETEMPLE_INJECT_UPDATE: EventName<[gloopId: number]>;
  /** The number of fragments that the player can give to the temple has changed. */
  ROLETEMPLE_FRAGMENT_UPDATE: EventName<[fragmentId: number]>;
  /** A gloop was awakened. */
  ROLETEMPLE_SUMMON: EventName<[rewards: Rewards]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TempleSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TempleEvents {}
}
