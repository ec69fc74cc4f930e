import type { Node } from "#engine/node";
import type { socialScene } from "#scripts/game_data/gamedata_social";
import { CommonHead } from "#scripts/global/widgets/common_head";

interface AvatarInfo {
  /** Player whose card opens on a tap. */
  playerId: number;
  /** Scene from which the card is opened. */
  scene: socialScene;
  GloopImage: string;
  ImageUrl: string;
  UsingAvatar: number;
}

export function showPlayerAvatar(parent: Node, avatar: AvatarInfo, scale: number) {
  const { playerId, scene, GloopImage, ImageUrl, UsingAvatar } = avatar;
  const userInfo = { playerId, scene, click: true };
  CommonHead.createHead({ parent, url: GloopImage || ImageUrl, urlFrame: UsingAvatar, userInfo, scale });
}
