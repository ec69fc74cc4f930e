import type { Node } from "#engine/node";
import { showPlayerAvatar } from "#scripts/commons/ranks/player_avatar";
import { socialScene } from "#scripts/game_data/gamedata_social";
import type { PartyGuest } from "./party_data";

type AvatarInfo = Pick<PartyGuest, "PlayerId" | "GloopImage" | "Icon" | "UsingAvatar">;

/** Shows a guest's avatar. A tap on it opens the guest's card. */
export function showGuestAvatar(
  parent: Node,
  { PlayerId, GloopImage, Icon, UsingAvatar }: AvatarInfo,
  scale = 1,
) {
  const player = { playerId: PlayerId, scene: socialScene.progressRank };
  showPlayerAvatar(parent, { ...player, GloopImage, ImageUrl: Icon, UsingAvatar }, scale);
}
