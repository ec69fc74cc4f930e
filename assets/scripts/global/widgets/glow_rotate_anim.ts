import { Component, component } from "#engine/component";
import { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";

const NAME = "glow_rotate";

/** The colours that rewards glow in. */
const colors = {
  glow_color_yellow58: palette.yellow,
  glow_color_red5e: palette.red,
  glow_color_blueff: palette.blue,
};

export type GlowColor = keyof typeof colors;

/** Degrees a second. */
const TURN = 40;
/** How far the rays reach beyond what they shine behind. */
const REACH = 1.7;
/** Across, for a node without a size. */
const USUAL_SIZE = 112;

/** Rays that turn behind a reward while it can be had. */
@component("glow_rotate_anim")
export class GlowRotateAnim extends Component {
  /** Hides the glow when it loads. Who has it played before that clears this. */
  loadFalse = true;

  /** Puts a glow behind everything on a node; one that is there already is handed over again. */
  static createGlow(parent: Node, callback?: (glow: GlowRotateAnim) => void) {
    const glow = parent.getChildByName(NAME)?.getComponent(GlowRotateAnim) ?? addGlow(parent);
    callback?.(glow);
  }

  override onLoad() {
    if (this.loadFalse) this.node.active = false;
  }

  override update(seconds: number) {
    this.node.angle -= TURN * seconds;
  }

  play(color: GlowColor = "glow_color_yellow58") {
    const rays = this.getComponent(Sprite);
    if (rays) rays.color = colors[color];
    this.node.active = true;
  }

  stop() {
    this.node.active = false;
  }
}

function addGlow(parent: Node) {
  const node = new Node(NAME);
  const size = REACH * (Math.max(parent.width, parent.height) || USUAL_SIZE);
  node.setSize(size, size);
  node.setPosition((0.5 - parent.anchorX) * parent.width, (0.5 - parent.anchorY) * parent.height);
  node.layer = parent.layer;
  node.addComponent(Sprite, { frame: "images/common/glow" });
  const glow = node.addComponent(GlowRotateAnim);
  parent.addChild(node, 0);
  return glow;
}
