import { component } from "#engine/component";
import { openScoringScreen } from "./scoring_screens";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";
import { TaskType, UltimateAdventurerTaskItem } from "./ultimate_adventurer_task_item";

/** A task of a stage. While the stage is running, a button opens the feature where points are earned. */
@component("ultimate_adventurer_target_item")
export class UltimateAdventurerTargetItem extends UltimateAdventurerTaskItem {
  protected override readonly taskType = TaskType.Target;

  protected override rememberClaim() {
    UltimateAdventurerData.onClickTargetTask = true;
  }

  protected override canOpenFeature() {
    return UltimateAdventurerData.onClickStage === UltimateAdventurerData.getAdventurerStage();
  }

  protected override openFeature() {
    const { onClickStage } = UltimateAdventurerData;
    openScoringScreen(UltimateAdventurerData.getStageCfg(onClickStage)?.StageJump ?? "");
  }
}
