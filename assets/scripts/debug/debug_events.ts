import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("debug_window")
class DebugWindowEvents {
  /** Shows a text on the right side of the open debug menu. */
  UPDATE_DEBUG_WINDOW_RIGHT: EventName<[text: string]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends DebugWindowEvents {}
}
