import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("LineupRecommendModuleClass")
class LineupRecommendEvent {
  /** A claim was made, or a gloop has joined. */
  LINEUP_RECOMMEND_STATE_CHANGE: EventName<[]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends LineupRecommendEvent {}
}
