import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openWindow } from "#scripts/global/windows/open_window";
import { AccumulateStatus } from "../welfare/gamedata_welfares";
import type { RechargeEvent, StepEntry } from "./recharge_event";

/** A step of a recharge event: the sum to spend, its rewards, and the player's progress. */
export abstract class RechargeStepCell extends CommonTableCell {
  @ncg({ path: "title0", type: "Label" }) title: Label;
  @ncg({ path: "ProgressBar", type: "ProgressBar" }) progressBar: ProgressBar;
  @ncg({ path: "ProgressBar.title1", type: "Label" }) progressText: Label;
  @ncg("reward") reward: Node;
  @ncg({ path: "click_btn_yellow", type: "Node" }) goButton: Node;
  @ncg({ path: "click_btn_gree", type: "Node" }) claimButton: Node;
  @ncg("click_btn_gree.face.label:lab") claimText: Label;
  @ncg("click_btn_gree.redpoint") redpoint: Node;
  private cfg: StepEntry["cfg"] | undefined = undefined;

  protected abstract readonly event: RechargeEvent;

  override updateView(_index: number, { cfg }: StepEntry) {
    const isSame = cfg === this.cfg;
    this.cfg = cfg;
    this.title.text = `i18n_9995(${ShopData.getAccumulatePrice(cfg)})`;
    if (!isSame) this.initReward();
    this.updateState();
  }

  initReward() {
    showItems(this.reward, this.cfg?.content ?? [], { scale: 0.8 });
  }

  updateState() {
    if (!this.cfg) return;
    const goal = ShopData.getAccumulatePrice(this.cfg);
    const spent = Math.min(this.event.progress.PeriodPay || 0, goal);
    this.progressBar.progress = spent / goal;
    this.progressText.text = `${spent.toFixed(2)}/${goal.toFixed(2)}`;
    const state = this.event.getState(this.cfg);
    const isReady = state === AccumulateStatus.canTake;
    this.goButton.active = state === AccumulateStatus.notCompelte;
    this.claimButton.active = !this.goButton.active;
    this.claimText.text = isReady ? "i18n_201" : "i18n_210";
    this.redpoint.active = isReady;
    GF.setNodeGray(this.claimButton, !isReady, true);
  }

  @ccg("click_btn_yellow")
  onClickGoTo() {
    openWindow("welfares_main_window", { jumpData: { pIdx: WelfaresWindowPageIdx.DailyDiscount } });
  }

  @ccg("click_btn_gree")
  onClickClaim() {
    if (this.cfg && this.event.getState(this.cfg) === AccumulateStatus.canTake)
      void this.event.claim(this.cfg);
  }
}
