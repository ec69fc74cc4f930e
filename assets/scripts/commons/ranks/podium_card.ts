import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { setNameText } from "#scripts/global/widgets/name_text";
import { addRays } from "#scripts/global/widgets/rays";
import { openPrize, type PrizeSource, showClaimStatus, showRowAvatar } from "./rank_prize";
import type { RunRankRow } from "./run_ranks";

/** One of the top three in a championship, with the prize for the rank. */
export abstract class PodiumCard<Row extends RunRankRow> extends BaseComponent {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("score:lab") scoreLabel: Label;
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

  /** Shows who has reached a rank. `row` is undefined if nobody has. */
  protected showSlot(row: Row | undefined, rank: number) {
    this.row = row;
    this.head.active = row !== undefined;
    if (row) this.scoreLabel.text = this.formatScore(row);
    const prize = this.prizeSource.getPrize(rank);
    if (prize?.BoxIcon) GF.setTexture(this.box, Const.BoxPath + prize.BoxIcon);
    this.showClaimStatus();
    if (!row) {
      this.nameLabel.text = "";
      return;
    }
    setNameText(this.nameLabel, row.Name);
    showRowAvatar(this.prizeSource, this.head, row, row.gloopImg || row.Url, 0.62);
  }

  @ccg("box:spr")
  onClick() {
    if (this.row) openPrize(this.prizeSource, this.row);
  }

  protected showClaimStatus() {
    showClaimStatus(this.prizeSource, this, this.row);
  }
}
