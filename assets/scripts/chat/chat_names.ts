import { bus } from "#scripts/client_core/modules/business";
import { UNNAMED_TEXT_KEY } from "#scripts/global/widgets/name_text";
import { SYSTEM_USER_ID } from "#scripts/protocol/chat_codes";
import type { UserId } from "./im/im_people";

const SYSTEM_TEXT = "i18n_12667";

export const getSysUser = () => ({
  bubble: 0,
  guildName: "",
  title: 0,
  userHeadFrame: 0,
  userPic: "19010004",
  playerId: SYSTEM_USER_ID,
  userName: SYSTEM_TEXT,
  isSys: true,
});

/**
 * Returns a sender's name, or a text key for the system and for players without a name. Names of players must
 * be shown untranslated.
 */
export function getUserName(senderId: UserId) {
  if (Number(senderId) === SYSTEM_USER_ID) return SYSTEM_TEXT;
  return bus.FriendsMgr.getChatUserInfoFromId(senderId)?.userName || UNNAMED_TEXT_KEY;
}
