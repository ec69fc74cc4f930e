import { bus } from "#scripts/client_core/modules/business";
import { UNNAMED_TEXT } from "#scripts/global/widgets/name_text";
import { SYSTEM_USER } from "#scripts/protocol/chat_codes";
import type { UserId } from "./im/im_people";

const SYSTEM_TEXT = "i18n_12667";

export const getSysUser = () => ({
  bubble: 0,
  guildName: "",
  title: 0,
  userHeadFrame: 0,
  userPic: "19010004",
  playerId: SYSTEM_USER,
  userName: SYSTEM_TEXT,
  isSys: true,
});

/**
 * Returns a sender's name, or a text key if there is none. A player's own name must be shown untranslated.
 */
export function getUserName(senderId: UserId) {
  if (Number(senderId) === SYSTEM_USER) return SYSTEM_TEXT;
  return bus.FriendsMgr.getChatUserInfoFromId(senderId)?.userName || UNNAMED_TEXT;
}
