import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("LineupRecommendModuleClass")
class LineupRecommendEvent {
  /** The reward for a team was claimed. */
  LINEUP_RECOMMEND_STATE_CHANGE: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends LineupRecommendEvent {}
}
