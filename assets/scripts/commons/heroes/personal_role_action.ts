import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** What a gloop does when it is poked, in turn. */
const ACTIONS = ["attack", "hitted", "run"];
/** On a mount it has nowhere to run to. */
const RIDING = ["attack", "hitted"];

/** Lets a gloop react to a finger. */
@component("personal_role_action")
export class PersonalRoleAction extends BaseComponent {
  private skeleton: Skeleton | undefined = undefined;
  private actions = ACTIONS;
  private turn = 0;

  /** `standing` is false for a rider. */
  setRoleSpine(skeleton: Skeleton, standing = true) {
    this.skeleton = skeleton;
    this.actions = standing ? ACTIONS : RIDING;
  }

  changeAction() {
    // A second poke must not cut the first answer short.
    if (this.skeleton?.animation !== "stand") return;
    this.skeleton.play(this.actions[this.turn++ % this.actions.length]);
    this.skeleton.queue("stand", { loop: true });
  }
}
