import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** What a gloop does when it is poked, in turn. */
const ACTIONS = ["attack", "hitted", "run"];

/** Lets a gloop react to a finger. */
@component("personal_role_action")
export class PersonalRoleAction extends BaseComponent {
  private skeleton: Skeleton | undefined = undefined;
  private turn = 0;

  setRoleSpine(skeleton: Skeleton) {
    this.skeleton = skeleton;
  }

  changeAction() {
    // A second poke must not cut the first answer short.
    if (this.skeleton?.animation !== "stand") return;
    this.skeleton.play(ACTIONS[this.turn++ % ACTIONS.length]);
    this.skeleton.queue("stand", { loop: true });
  }
}
