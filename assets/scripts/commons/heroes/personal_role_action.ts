import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Animations that a gloop plays when tapped, in turn. */
const TAP_ANIMATIONS = ["attack", "hitted", "run"];
/** Animations that a gloop on a mount plays when tapped. It can't run. */
const RIDER_ANIMATIONS = ["attack", "hitted"];

/** Lets a gloop react to taps. */
@component("personal_role_action")
export class PersonalRoleAction extends BaseComponent {
  private skeleton: Skeleton | undefined = undefined;
  private actions = TAP_ANIMATIONS;
  private nextAction = 0;

  /** Sets the figure that reacts to taps. `isStanding` is false for a rider. */
  setRoleSpine(skeleton: Skeleton, isStanding = true) {
    this.skeleton = skeleton;
    this.actions = isStanding ? TAP_ANIMATIONS : RIDER_ANIMATIONS;
  }

  changeAction() {
    // Don't interrupt the reaction to the previous tap.
    if (this.skeleton?.animation !== "stand") return;
    this.skeleton.play(this.actions[this.nextAction++ % this.actions.length]);
    this.skeleton.queue("stand", { loop: true });
  }
}
