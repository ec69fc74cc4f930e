import type { Size } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { getGuildBossHealth, getGuildBossUnitId } from "#scripts/battle/definitions/guild_boss_facts";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { showPlayerAvatar } from "#scripts/commons/ranks/player_avatar";
import type { GameGuildMember } from "#scripts/entity/guild_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { GuildJoinType, GuildSetting, parseJoinConditions } from "#scripts/game_data/rules/guild_rules";

type AvatarInfo = Pick<GameGuildMember, "PlayerUid" | "GloopImage" | "ImageUrl" | "UsingAvatar">;

/** Shows a player's avatar. A tap on it opens the player's card. */
export function showMemberAvatar(
  parent: Node,
  { PlayerUid, GloopImage, ImageUrl, UsingAvatar }: AvatarInfo,
  scale = 0.8,
) {
  const avatar = { playerId: PlayerUid, scene: socialScene.guild, GloopImage, ImageUrl, UsingAvatar };
  showPlayerAvatar(parent, avatar, scale);
}

/** Shows a boss, scaled down if it doesn't fit into `maxSize`. */
export const showBoss = (skeleton: Skeleton, bossId: number, maxSize: Size, maxScale: number) =>
  fitFigure(skeleton, getGuildBossUnitId(bossId), maxSize, maxScale);

/** Path of the boss's figure; "" if there is no boss. */
export function getBossFigurePath(bossId: number) {
  const unit = getGuildBossUnitId(bossId);
  return (unit && GameDataRole.getRoleSpinePath(unit)) || "";
}

/**
 * Returns the share of the boss's health that is left after this total damage. A beaten boss recovers at the
 * next hit, and `isUpAgain` is true from then on.
 */
export function getRemainingHealth(bossId: number, damage: number) {
  const health = getGuildBossHealth(bossId);
  if (health <= 0) return { isUpAgain: false, fraction: 0 };
  const isUpAgain = damage > health;
  return { isUpAgain, fraction: (health - (isUpAgain ? damage % health : damage)) / health };
}

export const getJoinTypeText = (type: GuildJoinType) =>
  type === GuildJoinType.Approval ? "i18n_892" : "i18n_633";

export const getJoinConditions = () =>
  parseJoinConditions(ConfigLoad.GlobalConfigData.getString(GuildSetting.JoinConditions));

export const getConditionText = (condition: number) =>
  getJoinConditions().find(({ id }) => id === condition)?.text ?? "";

/** Returns a number from the settings, or `defaultValue` if it is missing or 0. */
export const getSetting = (row: GuildSetting, defaultValue: number) =>
  ConfigLoad.GlobalConfigData.getInt(row) || defaultValue;
