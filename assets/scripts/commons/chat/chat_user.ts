import type { ChatProfile } from "#scripts/protocol/chat_profile";

/** Another player in a list of friends, friend requests, blocked players or search results. */
export interface ChatUser extends ChatProfile {
  /** ID of the player's avatar frame. */
  usingAvatar: number;
  serverId: number;
  /** Time of the player's last activity, in milliseconds. */
  lastOnline: number;
  isOnline: boolean;
}
