import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("_ActivityPreviewEvent")
class ActivityPreviewEvent {
  /** A daily gift was claimed, or is available again. */
  ACTIVITY_PREVIEW_STATE_CHANGE: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends ActivityPreviewEvent {}
}
