import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { openWindow } from "#scripts/global/windows/open_window";
import { type PoolData, showPoolLevel } from "./draw_item";

/** The progress of a pool, and a button that shows its probabilities. */
@component("zhtw_draw_item_progress")
export class Zhtw_DrawItemProgress extends BaseComponent {
  @ncg({ path: "level:lab", type: "Label" }) level: Label;
  @ncg({ path: "exp", type: "ProgressBar" }) bar: ProgressBar;
  @ncg({ path: "exp.text:lab", type: "Label" }) exp: Label;
  private cardData: PoolData | undefined;

  updateView(_index: number, data: PoolData, _view?: unknown) {
    this.cardData = data;
    showPoolLevel(data, this.level, this.bar, this.exp);
  }

  @ccg("info")
  onClickOdds() {
    if (this.cardData?.drawCard) openWindow("draw_prob_info_window", this.cardData);
  }
}
