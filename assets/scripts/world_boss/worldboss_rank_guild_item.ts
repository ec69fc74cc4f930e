import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataRankList } from "#scripts/commons/ranks/gamedata_rank_list";
import { getGuildIconPath } from "#scripts/commons/ranks/guild_icon";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import type { BossGuild } from "./boss_entries";
import { MAX_GUILD_NAME_LENGTH } from "./boss_looks";
import { FIRST_LISTED_RANK } from "./worldboss_rank_player_item";

/** A guild in the ranking, with the total damage of its members. */
@component("worldboss_rank_guild_item")
export class WorldbossRankGuildItem extends CommonTableCell {
  @ncg("icon") iconGroup: Node;
  @ncg("icon.icon:spr") icon: Sprite;
  @ncg("icon.head_level.g_level:lab") levelLabel: Label;
  @ncg("g_name:lab") nameLabel: Label;
  @ncg("rank:lab") rankLabel: Label;
  @ncg("id:lab") idLabel: Label;
  @ncg("none") none: Node;
  @ncg("selfBg") selfBg: Node;
  @ncg("fpNode") fpNode: Node;
  @ncg("damageNode") damageNode: Node;
  @ncg("damageNode.damage:lab") damageLabel: Label;
  @ncg("btn_detail") detailButton: Node;
  private guildId = 0;

  override updateView(index: number, guild?: BossGuild) {
    const parts = [
      this.iconGroup,
      this.nameLabel.node,
      this.rankLabel.node,
      this.idLabel.node,
      this.damageNode,
    ];
    for (const part of [...parts, this.detailButton]) part.active = guild !== undefined;
    this.none.active = guild === undefined;
    this.fpNode.active = false;
    this.guildId = guild?.GuildId ?? 0;
    this.selfBg.active =
      guild !== undefined && guild.GuildId === GameDataPlayer.getGamePlayer().GuildManager.GuildId;
    if (!guild) return;
    GF.setTexture(this.icon, getGuildIconPath(guild.GuildIcon));
    this.levelLabel.text = guild.GuildLevel;
    setNameText(this.nameLabel, guild.GuildName, MAX_GUILD_NAME_LENGTH);
    this.damageLabel.text = Util.formatNumber(guild.BossTotalDamage);
    const rank = index + FIRST_LISTED_RANK;
    const unrankedText = guild.BossTotalDamage ? "1000+" : "--";
    this.rankLabel.text = rank === 0 ? unrankedText : rank;
    this.idLabel.text = `ID:${guild.GuildId}`;
  }

  @ccg("btn_detail")
  onClickDetail() {
    if (this.guildId) void GameDataRankList.openOtherGuild(this.guildId);
  }
}
