import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { getStageState } from "./stage_state";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";
import type { ScoreEvent } from "./ultimate_adventurer_event_item";

const RUNNING_TEXT = "i18n_13960";

/** Lists the ways to earn points in the selected stage. */
@component("ultimate_adventurer_event_window")
export class UltimateAdventurerEventWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/ultimate_adventurer/ultimate_adventurer_event_window";

  override mask = 150;
  override animType = AnimationType.None;

  @ncg("window.stage:lab") stage: Label;
  @ncg("window.state:lab") state: Label;
  @ncg("window.time") time: Node;
  @ncg("window.time.time:lab") timeText: Label;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onShow() {
    const row = UltimateAdventurerData.getStageCfg(UltimateAdventurerData.onClickStage);
    if (row) {
      const rewards = row.ScoreEvent.split(";");
      const jumps = row.EventJump.split(",");
      const events = row.EventDes.split(",").map(
        (task, index): ScoreEvent => ({ task, reward: rewards[index], jump: jumps[index] ?? "" }),
      );
      this.stage.text = row.StageName;
      this.list.createCellListByData(events);
    }
    this.setTimer(1, this.showTime);
  }

  private showTime() {
    const state = getStageState(UltimateAdventurerData.onClickStage);
    this.time.active = "left" in state;
    this.state.text = "left" in state ? RUNNING_TEXT : state.text;
    this.timeText.text = TimeUtils.getFormatTime("left" in state ? state.left : 0);
  }
}
