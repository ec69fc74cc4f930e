import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("MiningEvent")
class MiningEvents {
  MiningRoleShow: EventName;
  MiningRewardStatus: EventName;
  MiningSegmentIdChange: EventName;
  MiningRankVersionChange: EventName;
  MiningRankRoleItemSelect: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends MiningEvents {}
}
