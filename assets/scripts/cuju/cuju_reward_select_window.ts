import { component } from "#engine/component";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import CujuData from "./cuju_data";

/** Lets the player choose the grand prize of the current tier, and shows those of later tiers. */
@component("cuju_reward_select_window")
export class CuJuRewardSelectWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/cuju/cuju_reward_select_window";

  override mask = BACKDROP_OPACITY;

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
}
