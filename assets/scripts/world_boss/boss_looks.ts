import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { showFigure } from "#scripts/roster/gloop_figure";
import type { BossPlayer } from "./boss_entries";
import GameDataWorldBoss from "./gamedata_worldboss";

/** Characters of a guild's name that are shown. */
export const GUILD_NAME_LENGTH = 5;

/** Stands in for whoever shows no gloop. */
export const FIRST_GLOOP = 19010001;

export const showBoss = (skeleton: Skeleton) =>
  showFigure(skeleton, Number(GameDataWorldBoss.getCurBossId()));

export const isOwn = ({ Uid }: BossPlayer) => Uid === GameDataPlayer.getGamePlayer().PlayerUid;

/** A tap on the head opens the player's card. */
export function showHead(parent: Node, { Uid, GloopImage, ImageUrl, UsingAvatar }: BossPlayer, scale = 1) {
  const userInfo = { playerId: Uid, scene: socialScene.worldboss, click: true };
  CommonHead.createHead({ parent, url: GloopImage || ImageUrl, urlFrame: UsingAvatar, userInfo, scale });
}
