import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataRankList, type GuildEntry } from "#scripts/commons/ranks/gamedata_rank_list";
import { getGuildIconPath } from "#scripts/commons/ranks/guild_icon";
import { getMaxGuildNameLength } from "#scripts/commons/ranks/rank_display";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { FIRST_LISTED_RANK, UNRANKED_TEXT } from "./rank_list_item";

/** A guild in the ranking. */
@component("guild_rank_list_item")
export class GuildRankListItem extends CommonTableCell {
  @ncg("icon:spr") icon: Sprite;
  @ncg("icon:spr.head_level.g_level:lab") levelLabel: Label;
  @ncg("g_name:lab") nameLabel: Label;
  @ncg("g_fp:lab") powerLabel: Label;
  @ncg("rank:lab") rank: Label;
  @ncg("none") none: Node;
  @ncg("selfBg") selfBg: Node;
  @ncg("btn_detail") detail: Node;
  private guildId = 0;

  /**
   * `rank` only matters in the separate row for the player's own guild, where 0 means that the guild isn't
   * ranked. In rows of the list, it is the list component.
   */
  override updateView(index: number, guild: GuildEntry | null, rank: unknown) {
    this.none.active = !guild;
    this.selfBg.active = guild?.GuildId === GameDataPlayer.getGamePlayer().GuildManager.GuildId;
    for (const { node } of [this.icon, this.nameLabel, this.powerLabel, this.rank])
      node.active = Boolean(guild);
    this.detail.active = Boolean(guild);
    this.guildId = guild?.GuildId ?? 0;
    if (!guild) return;
    GF.setTexture(this.icon, getGuildIconPath(guild.GuildIcon));
    this.levelLabel.text = guild.GuildLevel;
    setNameText(this.nameLabel, guild.GuildName, getMaxGuildNameLength());
    this.powerLabel.text = Util.formatNumber(guild.GuildFp);
    this.rank.text = rank === 0 ? UNRANKED_TEXT : index + FIRST_LISTED_RANK;
  }

  @ccg("btn_detail")
  onClickDetail() {
    void GameDataRankList.openOtherGuild(this.guildId);
  }
}

export { GuildRankListItem as default };
