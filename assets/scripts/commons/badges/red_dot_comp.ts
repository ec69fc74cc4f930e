import { Component, component } from "#engine/component";
import { Sprite } from "#engine/widgets/sprite";
import { type RedDotAnswer, RedDotState } from "./red_dot_node";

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
}
