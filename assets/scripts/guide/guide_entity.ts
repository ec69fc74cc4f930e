import { Node } from "#engine/node";
import { GuideFinishEvent, type GuideRow, GuideStyle } from "#scripts/commons/guide/guide_def";
import { isCovered } from "#scripts/commons/guide/guide_focus";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { runActions } from "./guide_actions";
import { GuideCondHandler } from "./guide_cond_handler";
import { GuideTargetHandler } from "./guide_target_handler";

/** A step of the tutorial, with what is left to do. */
export class GuideEntity {
  readonly id: number;
  readonly style: GuideStyle;
  readonly force: boolean;
  readonly target: GuideRow["target"];
  readonly x: number;
  readonly y: number;
  readonly handOffsetY: number;
  /** Number of the speaker's image. */
  readonly player = 0;
  private readonly remainingConditions: { type: GuideFinishEvent; count: number }[];

  constructor(readonly row: GuideRow) {
    this.id = row.ID;
    this.style = row.style;
    this.force = Boolean(row.force);
    this.target = row.target;
    this.x = row.x ?? 0;
    this.y = row.y ?? 0;
    this.handOffsetY = row.handOffsetY ?? 0;
    this.remainingConditions = [row.finishConds ?? []]
      .flat()
      .flatMap(({ type, count = 1 }) => (type ? [{ type, count }] : []));
    // Let a dialog without finish conditions end when the player has read it.
    if (this.remainingConditions.length === 0 && this.isDialog())
      this.remainingConditions.push({ type: GuideFinishEvent.click_guide, count: 1 });
  }

  isDialog() {
    return this.style === GuideStyle.Dialog;
  }

  /** Whether the step blocks everything else until the player has done what it asks for. */
  isForced() {
    return this.force || this.isDialog();
  }

  /**
   * Whether the step belongs to a lesson: it is forced, or only opens the page where the lesson continues.
   */
  isPartOfLesson() {
    return this.isForced() || this.isFinishImmediately();
  }

  onStart() {
    runActions(this.row.startActions);
  }

  onFinish() {
    runActions(this.row.finishActions);
  }

  /** Whether the step has nothing to wait for, and so ends when it starts. */
  isFinishImmediately() {
    return this.remainingConditions.length === 0;
  }

  isFinishByTime() {
    return this.remainingConditions.some(({ type }) => type === GuideFinishEvent.time_tick);
  }

  onReceiveFinishEvent(event: string) {
    for (const condition of this.remainingConditions) if (condition.type === event) condition.count--;
  }

  isFinishCondComplete() {
    return (
      this.remainingConditions.every(({ count }) => count <= 0) &&
      (!this.isQuestUpgrade() || this.canAutoFinish())
    );
  }

  /** Whether the step buys levels for a quest. It ends with the quest, because taps may get lost. */
  private isQuestUpgrade() {
    if (this.style !== GuideStyle.UpgradeProp) return false;
    return this.row.autoFinishConds.some(({ id = 0 }) => {
      const quest = ConfigLoad.TaskConfigData.getOne(id);
      return quest?.typeId === "strengthen_base_attr_level" && quest.argument_1 === this.target?.prop;
    });
  }

  /** Whether the step is forced, and a window covers its target. */
  isCovered() {
    if (!this.isForced()) return false;
    const target = GuideTargetHandler.getTarget(this.target);
    return isCovered(target instanceof Node ? target : undefined);
  }

  canAutoFinish() {
    return GuideCondHandler.isDone(this.row);
  }

  getShowTxt() {
    return Boolean(this.row.desc);
  }

  getDesc() {
    return this.row.desc ?? "";
  }
}
