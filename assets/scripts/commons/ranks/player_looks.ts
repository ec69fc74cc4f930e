import type { Sprite } from "#engine/widgets/sprite";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { GF } from "#scripts/global/facts/global_functions";
import { GameDataDecorate, NO_TITLE } from "./gamedata_decorate";

/** False for somebody without a title. */
export function showTitle(sprite: Sprite, title: number | undefined) {
  const isWorn = Boolean(title) && title !== NO_TITLE;
  if (isWorn) GF.setTexture(sprite, GameDataDecorate.pictureOf(title as number));
  else GF.setSpriteFrame(sprite, undefined);
  return isWorn;
}

/** The player's own title may have changed since the chat was told. */
export const titleOf = ({ playerId, title }: { playerId: number; title?: number }) =>
  (playerId === UserInfo.playerId && Number(UserInfo.chatTitle)) || title;
