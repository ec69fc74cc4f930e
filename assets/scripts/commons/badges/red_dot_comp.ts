import { Component, component } from "#engine/component";
import { Sprite } from "#engine/widgets/sprite";
import { Notifier } from "#scripts/client_core/events/notifier";
import { type RedDotAnswer, RedDotState } from "./red_dot_node";
import { RedDotSystem } from "./red_dot_system";

const PLAIN = "images/kit/badge_new";
const VIDEO = "images/kit/badge_video";

/** A badge: a picture that is there only while something waits behind its button. */
@component("red_dot_comp")
export class RedDotComp extends Component {
  setState(state: RedDotAnswer) {
    this.node.active = Boolean(state);
    const picture = this.getComponent(Sprite);
    if (state && picture) picture.frame = state === RedDotState.Video ? VIDEO : PLAIN;
  }

  /** From now on it shows a key of the tree, or nothing, for as long as its node is there. */
  follow(key?: string) {
    Notifier.ignoreScope(this);
    this.setState(false);
    if (key) RedDotSystem.getInstance().follow(key, this.setState, this);
  }

  /** One that was never lit is not told of its end. */
  override destroy() {
    super.destroy();
    Notifier.ignoreScope(this);
  }
}
