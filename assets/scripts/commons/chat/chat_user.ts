import type { ChatProfile } from "#scripts/protocol/chat_profile";

/** Another player, as the lists show him. */
export interface ChatUser extends ChatProfile {
  /** His frame, by another name. */
  usingAvatar: number;
  serverId: number;
  /** Milliseconds. */
  lastOnline: number;
  isOnline: boolean;
}
