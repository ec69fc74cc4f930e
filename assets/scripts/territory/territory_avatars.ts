import type { Node } from "#engine/node";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { CommonHead } from "#scripts/global/widgets/common_head";

interface AvatarInfo {
  PlayerUid: number;
  GloopImage: string;
  ImageUrl: string;
  UsingAvatar: number;
}

/** Shows a player's avatar. With `isCard`, a tap opens the player's card. */
export function drawAvatar(parent: Node, player: AvatarInfo, { scale = 1, isCard = true } = {}) {
  const { PlayerUid, GloopImage, ImageUrl, UsingAvatar } = player;
  const userInfo = isCard ? { playerId: PlayerUid, scene: socialScene.territory, click: true } : undefined;
  CommonHead.createHead({ parent, scale, url: GloopImage || ImageUrl, urlFrame: UsingAvatar, userInfo });
}

export const openPlayerCard = (playerId: number) =>
  GameDataSocial.openSocialWindow({ playerId, scene: socialScene.territory });
