import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showGuildIcon } from "#scripts/commons/ranks/guild_icon";
import type { GameGVGGuild } from "#scripts/entity/guild_war_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";

/** A guild on this week's battlefield. */
@component("guild_gvg_details_guild_cell")
export class GuildGvgDetailsGuildCell extends CommonTableCell {
  @ncg("icon:spr") icon: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("server:lab") serverLabel: Label;
  @ncg("level.text:lab") levelLabel: Label;
  @ncg("selfBg") own: Node;

  override updateView(_index: number, guild: GameGVGGuild) {
    showGuildIcon(this.icon, guild.GuildIcon);
    setNameText(this.nameLabel, guild.GuildName);
    this.serverLabel.text = `S${guild.ServerId}`;
    this.levelLabel.text = guild.GuildLevel || 1;
    this.own.active = guild.GuildID === GameDataPlayer.getGamePlayer().GuildManager.GuildId;
  }
}
