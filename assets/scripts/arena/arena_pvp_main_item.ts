import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { ArenaEntry } from "#scripts/commons/fights/arena_lists";
import { isOwnEntry, showFighterAvatar, showFighterName } from "#scripts/commons/fights/arena_players";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A player in one of the arena's lists, with the rank. */
@component("arena_pvp_main_item")
export class ArenaPvpMainItem extends CommonTableCell {
  @ncg("otherBg") otherBg: Node;
  @ncg("selfBg") selfBg: Node;
  @ncg("head") head: Node;
  @ncg("score:lab") scoreLabel: Label;
  @ncg("name:lab") nameLabel: Label;
  @ncg("fp:lab") fp: Label;
  @ncg("number:lab") rankLabel: Label;
  @ncg({ list: "rank_num_bg[1-3]" }) medals: Node[];

  override updateView(index: number, entry: ArenaEntry) {
    const isOwn = isOwnEntry(entry);
    this.selfBg.active = isOwn;
    this.otherBg.active = !isOwn;
    this.rankLabel.text = index + 1;
    for (const [i, medal] of this.medals.entries()) medal.active = i === index;
    showFighterName(this.nameLabel, entry);
    this.scoreLabel.text = `${entry.Score}`;
    this.fp.text = Util.formatNumber(entry.fp);
    showFighterAvatar(this.head, entry, 0.8);
  }
}
