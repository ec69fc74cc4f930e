import type { Node } from "#engine/node";
import { type Tween, tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import { palette } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { TouchMode } from "#scripts/client_core/screens/ui_enum";
import { Util } from "#scripts/global/definitions/util";

export interface PowerChange {
  newFP: number;
  changeFP: number;
}

/** Duration of counting up or down to the new value, in seconds. */
const COUNT_SECONDS = 0.4;
const FADE_SECONDS = 0.2;

const RUN_TAG = "run";

/** Shows a change in fighting power. It closes automatically and doesn't react to touches. */
export abstract class PowerChangeWindow extends BaseWindow {
  override autoRelease = false;
  override touchEnabled = false;
  override touchMode = TouchMode.None;
  override coverFight = false;

  @ncg("panel") panel: Node;
  @ncg("panel.power:lab") power: Label;
  @ncg("panel.change:lab") change: Label;
  /** Seconds until the window fades out. */
  protected abstract readonly staySeconds: number;

  override onShow({ newFP, changeFP }: PowerChange) {
    const isGain = changeFP > 0;
    // Show whole numbers, like the power itself, unless the change would be rounded to 0.
    const shownChange = Math.round(changeFP) || changeFP;
    this.change.text = `${isGain ? "+" : ""}${Util.formatNumber(shownChange)}`;
    this.change.color = isGain ? palette.brightGreen : palette.brightRed;
    const { panel } = this;
    for (const target of [panel, this.power]) tweens.stopTag(RUN_TAG, target);
    this.countFrom(newFP - changeFP, newFP);
    // Start with a small window, unless it is already open: then only the number changes.
    if (!this.isShow) Object.assign(panel, { scale: 0.6, opacity: 0 });
    this.createTween(panel)
      .to(0.2, { scale: 1, opacity: 255 }, { easing: "backOut" })
      .delay(this.staySeconds)
      .to(FADE_SECONDS, { opacity: 0 })
      .call(() => this.close())
      .start();
  }

  private countFrom(before: number, now: number) {
    const show = (progress: number) => {
      this.power.text = Util.formatNumber(Math.round(before + (now - before) * progress));
    };
    show(0);
    tween(this.power).withTag(RUN_TAG).to(COUNT_SECONDS, {}, { easing: "quadOut", onUpdate: show }).start();
  }

  private createTween(node: Node): Tween<Node> {
    return tween(node).withTag(RUN_TAG);
  }
}
