import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { TaskPopupCell1 } from "#scripts/commons/rewards/task_popup_cell_1";
import { DrawHeroWeekData } from "./draw_week_data";

/** Pop-up about a task of the Hero Summon Week. Shows the round if there are several, or else an image. */
@component("draw_hero_week_task_popup_cell")
export class DrawHeroWeekTaskPopupCell extends TaskPopupCell1 {
  @ncg("count.icon") icon: Node;

  override initView() {
    super.initView();
    const rounds = DrawHeroWeekData.getTaskMaxCount();
    const round = (this.taskcfg?.poolId ?? 0) - DrawHeroWeekData.getTaskStartPoolId() + 1;
    this.icon.active = rounds <= 1;
    this.cntLab.text = rounds > 1 ? `${round}/${rounds}` : "";
    if (this.cntDesLab) this.cntDesLab.text = rounds > 1 ? "i18n_214" : "";
  }
}
