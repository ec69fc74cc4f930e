import { bus } from "#scripts/client_core/modules/business";
import { NAMELESS } from "#scripts/global/widgets/write_name";
import { SYSTEM_USER } from "#scripts/protocol/chat_codes";
import type { UserId } from "./im/im_people";

const SYSTEM = "i18n_12667";

export const getSysUser = () => ({
  bubble: 0,
  guildName: "",
  title: 0,
  userHeadFrame: 0,
  userPic: "19010004",
  playerId: SYSTEM_USER,
  userName: SYSTEM,
  isSys: true,
});

/** Returns a text key for players without a name. A player's own name must be shown untranslated. */
export function getUserName(senderId: UserId) {
  if (Number(senderId) === SYSTEM_USER) return SYSTEM;
  return bus.FriendsMgr.getChatUserInfoFromId(senderId)?.userName || NAMELESS;
}
