import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { guildBossHealth, guildBossUnit } from "#scripts/battle/facts/guild_boss_facts";
import type { GameGuildMember } from "#scripts/entity/guild_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { GuildJoinType, GuildSetting, joinConditions } from "#scripts/game_data/rules/guild_rules";
import { GF } from "#scripts/global/facts/global_functions";
import { showFigure } from "#scripts/roster/gloop_figure";
import { showPlayerHead } from "#scripts/social/player_head";

type Face = Pick<GameGuildMember, "PlayerUid" | "GloopImage" | "ImageUrl" | "UsingAvatar">;

/** A tap opens the player's card. */
export function drawHead(parent: Node, { PlayerUid, GloopImage, ImageUrl, UsingAvatar }: Face, scale = 0.8) {
  const face = { playerId: PlayerUid, scene: socialScene.guild, GloopImage, ImageUrl, UsingAvatar };
  showPlayerHead(parent, face, scale);
}

export const drawGuildIcon = (sprite: Sprite, icon: number) =>
  GF.setTexture(sprite, `images/hall/guild/icon${icon || 1}`);

export const showBoss = (skeleton: Skeleton, bossId: number) => showFigure(skeleton, guildBossUnit(bossId));

/** Gives a button another face; the pressed one lies beside it. */
export function dressButton(button: Button, up: string) {
  if (button.looks?.up === up) return;
  button.looks = { up, down: `${up}_down`, off: "images/kit/button_grey" };
  GF.setTexture(button.node, up);
}

/** How the boss stands; beaten once, he gets up again. */
export function bossHealth(bossId: number, damage: number) {
  const health = guildBossHealth(bossId);
  const isBeaten = damage > health;
  return { isBeaten, share: health > 0 ? (health - (isBeaten ? damage % health : damage)) / health : 0 };
}

/** How a guild takes people in, as a text. */
export const joinTypeText = (type: GuildJoinType) =>
  type === GuildJoinType.Approval ? "i18n_892" : "i18n_633";

export const conditions = () =>
  joinConditions(ConfigLoad.GlobalConfigData.getString(GuildSetting.JoinConditions));

export const conditionText = (condition: number) =>
  conditions().find(({ id }) => id === condition)?.text ?? "";

/** A number of the settings; nothing and 0 stand for the usual one. */
export const settingOr = (row: GuildSetting, usual: number) =>
  ConfigLoad.GlobalConfigData.getInt(row) || usual;
