import { SmoothGraphics } from "pixi.js";
import type { Graphics, ShapeLook, Stroke } from "../widgets/graphics";
import { Painter, registerPainter } from "./painter";

class GraphicsPainter extends Painter<Graphics> {
  private readonly canvas = new SmoothGraphics();
  override content = this.canvas;

  draw() {
    this.canvas.clear();
    for (const stroke of this.visual.strokes) this.add(stroke);
  }

  override free() {
    this.canvas.destroy();
  }

  private add(stroke: Stroke) {
    const { canvas } = this;
    if (stroke.kind === "rect") {
      const { x, y, width, height, radius } = stroke;
      canvas.roundRect(x, -y - height, width, height, radius);
      return this.finish(stroke.look);
    }
    if (stroke.kind === "circle") {
      canvas.circle(stroke.x, -stroke.y, stroke.radius);
      return this.finish(stroke.look);
    }
    const points = stroke.points.map((value, i) => (i % 2 ? -value : value));
    if (points.length < 4) return;
    if (stroke.kind === "shape") {
      canvas.poly(points);
      return this.finish(stroke.look);
    }
    canvas.moveTo(points[0], points[1]);
    if (stroke.kind === "curve")
      canvas.bezierCurveTo(points[2], points[3], points[4], points[5], points[6], points[7]);
    else for (let i = 2; i < points.length; i += 2) canvas.lineTo(points[i], points[i + 1]);
    this.finish({ stroke: stroke.color, width: stroke.width });
  }

  private finish({ fill, stroke, width }: ShapeLook) {
    if (fill) this.canvas.fill(fill);
    if (stroke) this.canvas.stroke({ color: stroke, width, cap: "round", join: "round" });
  }
}

registerPainter("graphics", GraphicsPainter);
