import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("GameDataChat")
class ChatEvents {
  /**
   * Shares something in a channel, such as the player's farm. `shareItemId` is the `shareData` of a row in
   * `ChatNoticeConfigData`.
   */
  SHARE_TO_CHANNEL: EventName<[share: { shareItemId: string; shareChannelType: number }]>;
  /** The player has shared something. The cooldown for sharing starts now. */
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
