import { UserInfo } from "#scripts/client_core/phone/user_info";
import type { ArenaEntry } from "#scripts/commons/fights/arena_lists";
import type { FighterInfo } from "#scripts/commons/fights/fight_details";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { UNNAMED_TEXT_KEY } from "#scripts/global/widgets/name_text";

/** The player, as shown in the details of a fight. */
export function getOwnFighter(): FighterInfo {
  const { nick, gloop_image, image_url } = GameDataPlayer.getGamePlayer().StringPropMgr;
  const headframe = UserInfo.userHeadFrame as FighterInfo["headframe"];
  return { NickName: nick || UserInfo.userName, url: gloop_image || image_url || "", headframe };
}

export function toFighter({ ID, Name, GloopImage, Url, UsingAvatar }: ArenaEntry): FighterInfo {
  return { ID, NickName: Name || UNNAMED_TEXT_KEY, url: GloopImage || Url, headframe: UsingAvatar };
}
