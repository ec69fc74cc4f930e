import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GF } from "#scripts/global/facts/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import CujuData from "./cuju_data";

/** Lets the player say what he wants to find on this tier, and shows what the others hold. */
@component("cuju_reward_select_window")
export class CuJuRewardSelectWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/cuju/cuju_reward_select_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.CuJuLevel, this.close, this);
  }

  override onShow() {
    CujuData.setBigItemIdx(CujuData.getCueLevelData()?.SuperRewardIndex ?? 0);
    this.list.createCellListByData(CujuData.getBigRewardLevels());
  }

  @ccg("window.confirm:but")
  onClickConfirm() {
    if (CujuData.selectBigReward()) this.close();
    else GF.showTip("i18n_173");
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
