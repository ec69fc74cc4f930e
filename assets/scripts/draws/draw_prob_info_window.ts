import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { PopUp } from "#scripts/global/windows/pop_up";
import type { PoolData } from "./draw_item";

/** The probabilities in a pool, by level. */
@component("draw_prob_info_window")
export class DrawProbInfoWindow extends PopUp {
  static readonly resPath = "prefab/hall/draw/draw_prob_info_window";

  @ncg({ path: "window.level:lab", type: "Label" }) levelLabel: Label;
  @ncg({ list: "window.board.row[1-7].chance:lab", type: "Label" }) chances: Label[];
  @ncg({ path: "window.before:but", type: "Node" }) previousButton: Node;
  @ncg({ path: "window.after:but", type: "Node" }) nextButton: Node;
  private poolName = "equip";
  private level = 1;
  private maxLevel = 1;

  override onShow({ drawStringType, drawCard }: PoolData) {
    const level = drawCard?.level ?? 1;
    this.poolName = drawStringType;
    // Players of an older version may be above the table's last level.
    this.maxLevel = Math.max(ConfigLoad.DrawCardConstData.getConst("maxLevel") ?? 1, level);
    this.showLevel(level);
  }

  @ccg("window.before:but")
  onClickBefore() {
    this.showLevel(this.level - 1);
  }

  @ccg("window.after:but")
  onClickAfter() {
    this.showLevel(this.level + 1);
  }

  private showLevel(wantedLevel: number) {
    this.level = Math.max(1, Math.min(wantedLevel, this.maxLevel));
    this.levelLabel.text = `i18n_542 ${this.level}`;
    this.previousButton.active = this.level > 1;
    this.nextButton.active = this.level < this.maxLevel;
    const weights = ConfigLoad.DrawCardData.getWeights(this.level, this.poolName);
    const totalWeight = weights.reduce((sum, weight) => sum + weight, 0);
    for (const [quality, label] of this.chances.entries())
      label.text = `${Number(((100 * weights[quality]) / (totalWeight || 1)).toFixed(4))}%`;
  }
}
