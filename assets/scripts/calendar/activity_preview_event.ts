import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("_ActivityPreviewEvent")
class ActivityPreviewEvent {
  /** A gift of the day was taken, or has come back. */
  ACTIVITY_PREVIEW_STATE_CHANGE: EventName<[]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends ActivityPreviewEvent {}
}
