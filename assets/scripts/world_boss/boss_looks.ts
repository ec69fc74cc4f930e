import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { showPlayerAvatar } from "#scripts/commons/ranks/player_avatar";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { socialScene } from "#scripts/game_data/gamedata_social";
import type { BossPlayer } from "./boss_entries";
import GameDataWorldBoss from "./gamedata_worldboss";

export const MAX_GUILD_NAME_LENGTH = 5;

export const showBoss = (skeleton: Skeleton) =>
  showFigure(skeleton, Number(GameDataWorldBoss.getCurBossId()));

export const isOwn = ({ Uid }: BossPlayer) => Uid === GameDataPlayer.getGamePlayer().PlayerUid;

/** Shows a player's avatar. A tap opens the player's card. */
export const showAvatar = (parent: Node, entry: BossPlayer, scale: number) =>
  showPlayerAvatar(parent, { ...entry, playerId: entry.Uid, scene: socialScene.worldboss }, scale);
