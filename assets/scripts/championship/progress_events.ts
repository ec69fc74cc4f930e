import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("ProgressChampionEvent")
class ProgressChampionEvents {
  PROGRESS_CHAMPION_BLOPID_CHANGE: EventName<[gloopId: number]>;
  PROGRESS_CHAMPION_REWARD_STATUS_CHANGE: EventName;
  PROGRESS_CHAMPION_ROLE_ITEM_CHANGE: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends ProgressChampionEvents {}
}
