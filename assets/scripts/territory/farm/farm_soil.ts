import { tween, tweens } from "#engine/tween";
import type { Button } from "#engine/widgets/button";
import type { Skeleton } from "#engine/widgets/skeleton";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";

/** Seconds for which a new seed or egg is shown before it sprouts or hatches. */
const SPROUT_SECONDS = 3;
const HOP_TAG = "hop";

/** Ground with something that grows: first a seed or an egg, then a crop or an animal. */
export abstract class FarmSoil extends BaseComponent {
  abstract crop: Skeleton;
  /** The seed or the egg. */
  abstract dan: Skeleton;
  abstract cropChange: Skeleton;
  /** Buttons that are disabled while something sprouts or hatches. */
  protected abstract readonly buttons: Button[];

  protected clearSoil() {
    this.unscheduleAll();
    this.setButtonsEnabled(true);
    for (const { node } of [this.crop, this.dan, this.cropChange]) node.active = false;
  }

  /** Shows a seed that sprouts, then calls `grow` to show what comes out of it. */
  protected sprout(seed: string, grow: () => void) {
    this.setButtonsEnabled(false);
    this.crop.node.active = false;
    this.showFigure(this.dan, seed, "stand", () => this.hop(this.dan));
    this.scheduleOnce(() => {
      this.dan.node.active = false;
      this.sparkle();
      grow();
    }, SPROUT_SECONDS);
  }

  protected sparkle() {
    const { cropChange } = this;
    cropChange.node.active = true;
    cropChange.play("animation").onComplete = () => {
      cropChange.node.active = false;
    };
  }

  /** Shows a crop or an animal. With `isNew`, it hops, because it has just appeared or grown. */
  protected showCrop(figure: string, animation: string, isNew: boolean) {
    // Enable the buttons again even if the figure can't be loaded.
    this.showFigure(this.crop, figure, animation, () => {
      this.setButtonsEnabled(true);
      if (isNew) this.hop(this.crop);
    });
  }

  /** Plays a little hop out of the ground. */
  private hop({ node }: Skeleton) {
    const { scaleX, scaleY } = node;
    if (tweens.hasTag(HOP_TAG, node)) return;
    tween(node)
      .withTag(HOP_TAG)
      .set({ scaleX: scaleX * 1.2, scaleY: scaleY * 0.6 })
      .to(0.16, { scaleX: scaleX * 0.9, scaleY: scaleY * 1.22 }, { easing: "quadOut" })
      .to(0.24, { scaleX, scaleY }, { easing: "backOut" })
      .start();
  }

  private showFigure(skeleton: Skeleton, path: string, animation: string, done: () => void) {
    GF.setSpine(skeleton, path, (_error, _figure, isWanted) => {
      if (!this.isAlive) return;
      if (isWanted) {
        skeleton.node.active = true;
        skeleton.play(animation, { loop: true });
      }
      done();
    });
  }

  private setButtonsEnabled(isEnabled: boolean) {
    for (const button of this.buttons) button.interactable = isEnabled;
  }
}
