/*
 * Redraws a component's whole shape list into one canvas on each draw, so later shapes cover
 * earlier ones. Shapes count y upwards and the canvas downwards, so each y is negated on the way.
 */
import { SmoothGraphics } from "pixi.js";
import type { Graphics, Shape, ShapeLook } from "../widgets/graphics";
import { Painter, registerPainter } from "./painter";

class GraphicsPainter extends Painter<Graphics> {
  private readonly canvas = new SmoothGraphics();
  override content = this.canvas;

  draw() {
    this.canvas.clear();
    for (const shape of this.visual.shapes) this.drawShape(shape);
  }

  override free() {
    this.canvas.destroy();
  }

  private drawShape(shape: Shape) {
    const { canvas } = this;
    if (shape.kind === "rect") {
      const { x, y, width, height, radius } = shape;
      // Starts from the upper edge: y 10 with height 20 gives -30, and the box reaches down to
      // -10.
      canvas.roundRect(x, -y - height, width, height, radius);
      return this.applyLook(shape.look);
    }
    if (shape.kind === "circle") {
      canvas.circle(shape.x, -shape.y, shape.radius);
      return this.applyLook(shape.look);
    }
    // Coordinates alternate x and y, so 1, 2, 3, 4 becomes 1, -2, 3, -4.
    const points = shape.points.map((value, i) => (i % 2 ? -value : value));
    // Fewer than two points draw nothing.
    if (points.length < 4) return;
    if (shape.kind === "shape") {
      canvas.poly(points);
      return this.applyLook(shape.look);
    }
    canvas.moveTo(points[0], points[1]);
    if (shape.kind === "curve")
      canvas.bezierCurveTo(points[2], points[3], points[4], points[5], points[6], points[7]);
    else for (let i = 2; i < points.length; i += 2) canvas.lineTo(points[i], points[i + 1]);
    this.applyLook({ stroke: shape.color, width: shape.width });
  }

  private applyLook({ fill, stroke, width }: ShapeLook) {
    // Fill first, so that the stroke stays on top.
    if (fill) this.canvas.fill(fill);
    if (stroke) this.canvas.stroke({ color: stroke, width, cap: "round", join: "round" });
  }
}

registerPainter("graphics", GraphicsPainter);
