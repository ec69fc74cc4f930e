import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("BirthdayParty")
class PartyEvents {
  PARTY_DAILY_RED_POINT: EventName;
  /** The player has reached a party level, or claimed its reward. */
  PARTY_LEVEL_RED_POINT: EventName;
  PARTY_SCORE: EventName;
  PARTY_CAKE_DATA_READY: EventName;
  PARTY_RANK_DATA_READY: EventName;
  /** The cake has grown, or the player has claimed a reward for it. */
  PARTY_SERVER_LEVEL: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends PartyEvents {}
}
