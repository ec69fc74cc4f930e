import { type EventName, regEvent, UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "./base_window";

@regEvent("UI")
class UIEventGroup {
  VIEW_SCENE_CHANGE: EventName;
  VIEW_ON_SHOW: EventName;
  VIEW_SHOW_FINISH: EventName<[window: BaseWindow]>;
  VIEW_HIDE_FINISH: EventName<[window: BaseWindow]>;
  /** A screen was requested with these arguments, but couldn't be loaded. */
  VIEW_LOAD_FAILED: EventName<[name: string, args?: readonly unknown[]]>;
  VIEW_AFTER_UPDATE_OPACITY: EventName;
  VIEW_ON_DESTROY: EventName<[tag: string]>;
}

// Not logged, because every removed cell of a list would add a line.
Notifier.closeEventLog(UIEvents.VIEW_ON_DESTROY);

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends UIEventGroup {}
}
