import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("GameDataChat")
class ChatEvents {
  /** Posts an item of the game in a channel. */
  SHARE_TO_CHANNEL: EventName<[share: { shareItemId: string; shareChannelType: number }]>;
  /** An item was posted in a channel. The cooldown for posting starts now. */
  SHARE_COOL_DOWN: EventName;
}

@regEvent("GameDataTerritory")
class CallsForHelp {
  /** Opens the camp of the player who called for help. */
  TERRITORY_CHAT_SOS_JUMP: EventName<[call: { PlayerId: number; callback?(): void }]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends ChatEvents, CallsForHelp {}
}
