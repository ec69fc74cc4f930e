import { Component, component } from "#engine/component";
import { Sprite } from "#engine/widgets/sprite";
import { Notifier } from "#scripts/client_core/events/notifier";
import { type RedDotResult, RedDotState } from "./red_dot_node";
import { RedDotSystem } from "./red_dot_system";

const PLAIN_IMAGE = "images/kit/badge_new";
const VIDEO_IMAGE = "images/kit/badge_video";

/** A badge: an image that is visible while something can be done or collected behind its button. */
@component("red_dot_comp")
export class RedDotComp extends Component {
  setState(state: RedDotResult) {
    this.node.active = Boolean(state);
    const sprite = this.getComponent(Sprite);
    if (state && sprite) sprite.frame = state === RedDotState.Video ? VIDEO_IMAGE : PLAIN_IMAGE;
  }

  /** Shows the state of a badge key until the node is destroyed. Without a key, the badge stays hidden. */
  follow(key?: string) {
    Notifier.ignoreScope(this);
    this.setState(false);
    if (key) RedDotSystem.getInstance().follow(key, this.setState, this);
  }

  /**
   * Stops following the badge key. Not in `onDestroy`, which isn't called for a component that was never
   * active.
   */
  override destroy() {
    super.destroy();
    Notifier.ignoreScope(this);
  }
}
