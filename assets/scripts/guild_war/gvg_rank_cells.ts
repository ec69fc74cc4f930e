import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { getGuildIconPath } from "#scripts/commons/ranks/guild_icon";
import type { GameGVGGuild, GameGVGPlayer } from "#scripts/entity/guild_war_records";
import type { GvGRankUnit } from "#scripts/entity/guild_war_result_records";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { getOwnId } from "./gvg_data_prop";
import { GvgRankType } from "./gvg_ranking";
import { getAvatarUrl, showAvatar, showGuildName } from "./war_appearance";

const { GvgBattleFieldRank, GvgHistoryGuildRank, GvgHistoryPlayerRank } = GvgRankType;
const MEDAL_COUNT = 3;
/** Y position of a name that has a second line below it. */
const NAME_Y = 22;

/** An entry in the war's rankings. The type of its record depends on the ranking shown. */
export abstract class RankCell extends CommonTableCell {
  @ncg("selfBg") selfBg: Node;
  @ncg("rank:lab") rankLabel: Label;
  @ncg("medal:spr") medal: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("score:lab") scoreLabel: Label;

  protected show(index: number, isOwn: boolean, score: number) {
    const isBest = index < MEDAL_COUNT;
    this.selfBg.active = isOwn;
    this.medal.node.active = isBest;
    if (isBest) GF.setTexture(this.medal, `images/icon/rank_${index + 1}`);
    this.rankLabel.text = isBest ? "" : index + 1;
    this.scoreLabel.text = Util.formatNumber(score);
  }
}

@component("gvg_rank_player_cell")
export class GvgRankPlayerCell extends RankCell {
  /** Ranking that is shown, the same for all cells. */
  static rankType = GvgBattleFieldRank;

  @ncg("head") head: Node;
  @ncg("players:lab") playerCountLabel: Label;
  @ncg("cities:lab") cityCountLabel: Label;

  override updateView(index: number, entry: GameGVGPlayer | GvGRankUnit) {
    const isHistory = GvgRankPlayerCell.rankType === GvgHistoryPlayerRank;
    const { ID, Score } = entry as GvGRankUnit;
    const { PlayerId, PlayerScore } = entry as GameGVGPlayer;
    this.show(index, (isHistory ? ID : PlayerId) === getOwnId(), isHistory ? Score : PlayerScore);
    setNameText(this.nameLabel, entry.Name, Const.NameLimitLength);
    showAvatar(this.head, getAvatarUrl(entry), 0.8);
    this.playerCountLabel.text = entry.KillPlayerNum;
    this.cityCountLabel.text = entry.KillCityNum;
  }
}

@component("gvg_rank_guild_cell")
export class GvgRankGuildCell extends RankCell {
  static rankType = GvgBattleFieldRank;

  @ncg("icon:spr") icon: Sprite;
  @ncg("tag.level:lab") level: Label;
  @ncg("beaten") beatenMark: Node;

  override updateView(index: number, entry: GameGVGGuild | GvGRankUnit) {
    const isHistory = GvgRankGuildCell.rankType === GvgHistoryGuildRank;
    const { GuildId, Name, Score, Level } = entry as GvGRankUnit;
    const { GuildID, GuildName, GuildScore, GuildLevel, Alive } = entry as GameGVGGuild;
    const ownGuildId = getFeature("GuildManager").gameGuildInfo?.GuildId;
    this.show(index, (isHistory ? GuildId : GuildID) === ownGuildId, isHistory ? Score : GuildScore);
    showGuildName(this.nameLabel, isHistory ? Name : GuildName);
    this.level.text = (isHistory ? Level : GuildLevel) || 1;
    // Contrary to its name, `Alive` is 1 for a defeated guild.
    this.beatenMark.active = !isHistory && Boolean(Alive);
    this.nameLabel.node.y = this.beatenMark.active ? NAME_Y : 0;
    GF.setTexture(this.icon, getGuildIconPath(entry.GuildIcon));
  }
}
