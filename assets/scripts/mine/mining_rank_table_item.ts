import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ChampionRankCell } from "#scripts/commons/ranks/champion_rank_cell";
import type { RunRankRow } from "#scripts/commons/ranks/run_ranks";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { miningPrizes } from "./mining_prizes";
import mining_rank_data, { DivisionBgPath, DivisionVec, RankChangeType } from "./mining_rank_data";

/** A player in the same division, with the division that this rank leads to. */
@component("mining_rank_table_item")
export class MiningRankTableItem extends ChampionRankCell<RunRankRow> {
  static override readonly values = ["downSpr", "unchangeSpr", "upSpr"];

  protected override readonly prizeSource = miningPrizes;
  @ncg({ path: "level", type: "Sprite" }) level: Sprite;
  @ncg({ path: "change", type: "Sprite" }) change: Sprite;
  /** Paths of the arrows. */
  declare downSpr: string;
  declare unchangeSpr: string;
  declare upSpr: string;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MiningRewardStatus, this.showClaimStatus, this);
    Notifier.listen(GameEventType.MiningSegmentIdChange, this.showChange, this);
  }

  override updateView(index: number, row: RunRankRow) {
    super.updateView(index, row);
    this.showChange();
  }

  protected override formatScore({ Score }: RunRankRow) {
    return `${Score}`;
  }

  private showChange() {
    const after = this.row && mining_rank_data.getLevelChangeData(this.row.idx);
    this.level.node.active = this.change.node.active = after !== undefined;
    if (!after) return;
    const arrows = {
      [RankChangeType.DOWN]: this.downSpr,
      [RankChangeType.NULL]: this.unchangeSpr,
      [RankChangeType.UP]: this.upSpr,
    };
    GF.setTexture(this.level, DivisionBgPath + (after.ID - DivisionVec));
    GF.setTexture(this.change, arrows[after.change]);
  }
}
