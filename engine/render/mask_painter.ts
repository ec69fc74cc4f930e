import { Container, Graphics } from "pixi.js";
import type { Mask } from "../widgets/mask";
import { Painter, registerPainter } from "./painter";

/**
 * Draws the children in a container that is clipped to the mask's shape, or to the area around it if the mask
 * is inverted.
 */
class MaskPainter extends Painter<Mask> {
  private readonly shape = new Graphics();
  override content = this.shape;
  override childContainer = new Container();

  draw() {
    const { shape, radius, inverted } = this.visual;
    const { x: left, y, width, height } = this.view.node.box;
    const top = -y - height;
    this.shape.clear();
    if (shape === "ellipse") this.shape.ellipse(left + width / 2, top + height / 2, width / 2, height / 2);
    else this.shape.roundRect(left, top, width, height, shape === "rounded" ? radius : 0);
    this.shape.fill(0xffffff);
    this.childContainer.setMask({ mask: this.shape, inverse: inverted });
  }

  override free() {
    this.childContainer.mask = null;
    this.shape.destroy();
    this.childContainer.destroy();
  }
}

registerPainter("mask", MaskPainter);
