import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openScoringScreen } from "./scoring_screens";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

export interface ScoreEvent {
  /** Text key that says how the points are earned. */
  task: string;
  /**
   * ID of an item and the points for using it, separated by a comma. Not shown, because the last stage lists
   * them in a different order than the texts.
   */
  reward: string;
  /** Feature in which the points are earned, in the format of `openScoringScreen`. Empty if there is none. */
  jump: string;
}

/** A row in the list of ways to earn points. */
@component("ultimate_adventurer_event_item")
export class UltimateAdventurerEventItem extends CommonTableCell {
  @ncg("plate") background: Node;
  @ncg("desc:lab") desc: Label;
  @ncg({ path: "icon:but", type: "Node" }) icon: Node;
  @ncg({ path: "goto:but", type: "Node" }) goButton: Node;
  private jump = "";

  override updateView(index: number, { task, jump }: ScoreEvent) {
    this.background.active = index % 2 === 0;
    this.desc.text = task;
    this.jump = jump;
    this.goButton.active = jump !== "";
  }

  @ccg("icon:but")
  onClickIcon() {
    getFeature("GameDataManager").clickItemIntroduce(UltimateAdventurerData.getItemId(), this.icon);
  }

  @ccg("goto:but")
  onClickGo() {
    openScoringScreen(this.jump, ["ultimate_adventurer_event_window", "ultimate_adventurer_window"]);
  }
}
