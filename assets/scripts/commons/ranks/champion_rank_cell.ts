import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Log } from "#scripts/client_core/reports/log";
import { parseItems } from "#scripts/game_data/tables/items";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { addRays } from "#scripts/global/widgets/rays";
import { openPrize, type PrizeSource, showClaimStatus, showRowAvatar } from "./rank_prize";
import type { RunRankRow } from "./run_ranks";

/** Last rank whose number is on an orange disc. */
const LAST_ORANGE_RANK = 4;
/** Last rank whose number is on a purple disc. All later ones have a blue disc. */
const LAST_PURPLE_RANK = 6;
export const PRIZE_SCALE = 0.62;

/** A player in the ranking of a championship, with the prize for the rank. */
export abstract class ChampionRankCell<Row extends RunRankRow> extends CommonTableCell {
  @ncg("otherBg") otherBg: Node;
  @ncg("selfBg") selfBg: Node;
  @ncg("head") head: Node;
  @ncg("reward") reward: Node;
  @ncg("score:lab") scoreLabel: Label;
  @ncg("name:lab") nameLabel: Label;
  @ncg("number:lab") numberLabel: Label;
  @ncg({ list: "rank_num_bg[1-3]" }) rankDiscs: Node[];
  @ncg("box:spr") box: Sprite;
  @ncg("glow") glow: Node;
  @ncg("claimed") claimed: Node;
  @ncg("redpoint") redpoint: Node;
  protected row: Row | undefined = undefined;

  protected abstract readonly prizeSource: PrizeSource;
  protected abstract formatScore(row: Row): string;

  override onLoad() {
    super.onLoad();
    addRays(this.glow);
  }

  override updateView(_index: number, row: Row) {
    this.row = row;
    const rank = row.idx + 1;
    this.otherBg.active = true;
    this.selfBg.active = row.isSelf;
    this.numberLabel.text = rank;
    setNameText(this.nameLabel, row.Name, Const.NameLimitLength);
    this.scoreLabel.text = this.formatScore(row);
    this.showRankDisc(rank);
    this.showClaimStatus();
    this.showPrize(rank);
    showRowAvatar(this.prizeSource, this.head, row, row.gloopImg || row.Url, 0.74);
  }

  @ccg("click:but")
  onClickBox() {
    if (this.row) openPrize(this.prizeSource, this.row);
  }

  protected showRankDisc(rank: number) {
    const disc = rank <= LAST_ORANGE_RANK ? 3 : rank <= LAST_PURPLE_RANK ? 2 : 1;
    for (const [i, node] of this.rankDiscs.entries()) node.active = i + 1 === disc;
  }

  protected showClaimStatus() {
    showClaimStatus(this.prizeSource, this, this.row);
  }

  /** Shows the prize for a rank: as a box if the table names one, otherwise as its items. */
  private showPrize(rank: number) {
    const prize = this.prizeSource.getPrize(rank);
    this.box.node.active = Boolean(prize?.BoxIcon);
    GF.setSpriteFrame(this.box, undefined);
    RewardItemFactory.putFromParent(this.reward);
    if (prize?.BoxIcon) GF.setTexture(this.box, Const.BoxPath + prize.BoxIcon);
    else if (prize) this.showPlainPrize(prize.Items, this.row?.isSelf ?? false);
  }

  /**
   * Shows a prize that isn't a box. `noClick` leaves a tap on the player's own prize to the row, which claims
   * it.
   */
  protected showPlainPrize(items: string, noClick: boolean) {
    const [first, ...others] = parseItems(items);
    if (!first?.count || others.length > 0) return Log.e(this._TAG, "invalid reward:", items);
    const data = { item: first.itemId, count: first.count };
    RewardItemFactory.createItem({ parent: this.reward, data, scale: PRIZE_SCALE, noClick });
  }
}
