import { type EventName, regEvent } from "#scripts/client_core/events/event";

/**
 * Features name the tables that they cannot do without: they answer `COLLECT_CONFIG_START` at once with
 * `COLLECT_CONFIG_END` and the paths, such as "ClientConfig/StoreConfigData". The game does not start before
 * these have come; all tables arrive with `CONFIG_LOADED`.
 */
@regEvent("LocalConfigEvent")
class LocalConfigEvent {
  COLLECT_CONFIG_START: EventName<[]>;
  COLLECT_CONFIG_END: EventName<[paths?: string[]]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends LocalConfigEvent {}
}
