import { Node } from "#engine/node";
import { GuideFinishEvent, type GuideRow, GuideStyle } from "#scripts/commons/guide/guide_def";
import { isCovered } from "#scripts/commons/guide/guide_focus";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { runActions } from "./guide_actions";
import { GuideCondHandler } from "./guide_cond_handler";
import { GuideTargetHandler } from "./guide_target_handler";

/** A step of the tutorial while it runs. */
export class GuideEntity {
  readonly id: number;
  readonly style: GuideStyle;
  readonly force: boolean;
  readonly target: GuideRow["target"];
  readonly x: number;
  readonly y: number;
  readonly handOffsetY: number;
  /** Who speaks. */
  readonly player = 0;
  private readonly missing: { type: GuideFinishEvent; count: number }[];

  constructor(readonly row: GuideRow) {
    this.id = row.ID;
    this.style = row.style;
    this.force = Boolean(row.force);
    this.target = row.target;
    this.x = row.x ?? 0;
    this.y = row.y ?? 0;
    this.handOffsetY = row.handOffsetY ?? 0;
    this.missing = [row.finishConds ?? []]
      .flat()
      .flatMap(({ type, count = 1 }) => (type ? [{ type, count }] : []));
    // A dialog that names no end is over when it was read.
    if (this.missing.length === 0 && this.isDialog())
      this.missing.push({ type: GuideFinishEvent.click_guide, count: 1 });
  }

  isDialog() {
    return this.style === GuideStyle.Dialog;
  }

  /** Holds the player up until he did what it asks for. */
  isForced() {
    return this.force || this.isDialog();
  }

  /** Belongs to a lesson: it holds the player up, or only opens the page on which that goes on. */
  leadsOn() {
    return this.isForced() || this.isFinishImmediately();
  }

  onStart() {
    runActions(this.row.startActions);
  }

  onFinish() {
    runActions(this.row.finishActions);
  }

  /** A step that waits for nothing has done its work by starting. */
  isFinishImmediately() {
    return this.missing.length === 0;
  }

  isFinishByTime() {
    return this.missing.some(({ type }) => type === GuideFinishEvent.time_tick);
  }

  onReceiveFinishEvent(event: string) {
    for (const condition of this.missing) if (condition.type === event) condition.count--;
  }

  isFinishCondComplete() {
    return this.missing.every(({ count }) => count <= 0) && (!this.raisesForQuest() || this.canAutoFinish());
  }

  /** Taps may be lost with the connection: levels are bought when the quest says so. */
  private raisesForQuest() {
    if (this.style !== GuideStyle.UpgradeProp) return false;
    return this.row.autoFinishConds.some(({ id = 0 }) => {
      const quest = ConfigLoad.TaskConfigData.getOne(id);
      return quest?.typeId === "strengthen_base_attr_level" && quest.argument_1 === this.target?.prop;
    });
  }

  /** A window lies over what the player is held up for. */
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
