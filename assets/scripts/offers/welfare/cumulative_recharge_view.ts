import { component } from "#engine/component";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { findGift } from "#scripts/commons/shop/gifts";
import { WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ConditionalGift } from "./daily_discount_cell";
import { FreeGift } from "./free_gift";
import { GameDataWelfares, type Step } from "./gamedata_welfares";
import { WelfaresSubpage } from "./welfares_subpage";

/** A gift for each day on which the player has paid for something. */
@component("cumulative_recharge_view")
export class CumulativeRechargeView extends WelfaresSubpage {
  static readonly resPath = "prefab/hall/shop/welfares/cumulative_recharge_view";

  @ncg({ path: "free", comp: FreeGift, type: FreeGift }) freeGift: FreeGift;
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.WELFARE_CUMULATIVE_RECHARGE_STATS, this.onUpdate, this);
  }

  override onEnable() {
    super.onEnable();
    this.redraw(false);
  }

  @ccg("help:but")
  onClickHelp() {
    GF.showTipWindow("i18n_281", "i18n_31210007");
  }

  private onUpdate() {
    if (this.node.activeInHierarchy) this.redraw(true);
  }

  private redraw(keepsScrollPosition: boolean) {
    this.freeGift.showGift(findGift("accumulate"));
    this.list.createCellListByData(GameDataWelfares.getSteps().map(toGift), keepsScrollPosition);
  }
}

const toGift = (step: Step, index: number): ConditionalGift => ({
  title: `i18n_31210006(${index + 1})`,
  note: "",
  content: step.content,
  status: GameDataWelfares.getStepStatus(step),
  goText: "i18n_170",
  go: () => openWindow("welfares_main_window", { jumpData: WelfaresWindowPageIdx.DailyDiscount }),
  claim: () => void GameDataWelfares.takeStep(step),
});
