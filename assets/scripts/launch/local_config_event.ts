import { type EventName, regEvent } from "#scripts/client_core/events/event";

/**
 * Features that depend on certain tables respond to `COLLECT_CONFIG_START` immediately, with
 * `COLLECT_CONFIG_END` and the paths, such as "ClientConfig/StoreConfigData". The game doesn't start until
 * these have loaded. All tables are published with `CONFIG_LOADED`.
 */
@regEvent("LocalConfigEvent")
class LocalConfigEvent {
  COLLECT_CONFIG_START: EventName;
  COLLECT_CONFIG_END: EventName<[paths?: string[]]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends LocalConfigEvent {}
}
