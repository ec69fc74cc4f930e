import { Component, component } from "#engine/component";
import { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";

const NAME = "glow_rotate";

/** Colors of the glow behind rewards. */
const colors = {
  glow_color_yellow58: palette.yellow,
  glow_color_red5e: palette.red,
  glow_color_blueff: palette.blue,
};

export type GlowColor = keyof typeof colors;

const DEGREES_PER_SECOND = 40;
/** Size of the rays, relative to the node in front of them. */
const RELATIVE_SIZE = 1.7;
/** Default size for a node without one. */
const DEFAULT_SIZE = 112;

/** Rotating rays behind something special, such as a reward that can be claimed. */
@component("glow_rotate_anim")
export class GlowRotateAnim extends Component {
  /** Whether the glow is hidden when it loads. Set this to false if the glow is played before it loads. */
  loadFalse = true;

  /** Adds a glow behind everything on a node, or reuses the existing one. */
  static createGlow(parent: Node, callback?: (glow: GlowRotateAnim) => void) {
    const glow = parent.getChildByName(NAME)?.getComponent(GlowRotateAnim) ?? addGlow(parent);
    callback?.(glow);
  }

  override onLoad() {
    if (this.loadFalse) this.node.active = false;
  }

  override update(seconds: number) {
    this.node.angle -= DEGREES_PER_SECOND * seconds;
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
  const size = RELATIVE_SIZE * (Math.max(parent.width, parent.height) || DEFAULT_SIZE);
  node.setSize(size, size);
  node.setPosition((0.5 - parent.anchorX) * parent.width, (0.5 - parent.anchorY) * parent.height);
  node.layer = parent.layer;
  node.addComponent(Sprite, { frame: "images/common/glow" });
  const glow = node.addComponent(GlowRotateAnim);
  parent.addChild(node, 0);
  return glow;
}
