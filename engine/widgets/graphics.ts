import type { Color } from "../color";
import { component } from "../component";
import { Visual } from "../visual";

/** One shape of a drawing, relative to the node's origin, with y pointing up. */
export type Shape =
  | { kind: "line"; points: readonly number[]; color: Color; width: number }
  | { kind: "curve"; points: readonly number[]; color: Color; width: number }
  | { kind: "rect"; x: number; y: number; width: number; height: number; radius: number; look: ShapeLook }
  | { kind: "circle"; x: number; y: number; radius: number; look: ShapeLook }
  | { kind: "shape"; points: readonly number[]; look: ShapeLook };

/** Colors of a shape: filled, outlined, or both. */
export interface ShapeLook {
  fill?: Color;
  stroke?: Color;
  width: number;
}

/**
 * Draws simple shapes in the current colors and line width. A path of `moveTo` and `lineTo` only appears with
 * `stroke()` or `fill()`, everything else immediately. `clear` removes all.
 */
@component("Graphics")
export class Graphics extends Visual {
  static override readonly values = ["color", "fillColor", "lineWidth"];

  readonly kind = "graphics";
  /** Color of lines. */
  color: Color = "#4a2718";
  fillColor: Color = "#fff3dc";
  lineWidth = 4;
  /** @internal */
  readonly shapes: Shape[] = [];
  private points: number[] = [];

  clear() {
    this.shapes.length = 0;
    this.points = [];
    this.redraw();
  }

  /** Starts a line with several segments. */
  moveTo(x: number, y: number) {
    this.points = [x, y];
  }

  lineTo(x: number, y: number) {
    this.points.push(x, y);
  }

  /** Draws the segments since `moveTo`. */
  stroke() {
    this.addShape({ kind: "line", points: [...this.points], color: this.color, width: this.lineWidth });
  }

  /** Fills the area enclosed by the segments since `moveTo`. */
  fill() {
    this.addShape({ kind: "shape", points: [...this.points], look: { fill: this.fillColor, width: 0 } });
  }

  line(x: number, y: number, toX: number, toY: number) {
    this.addShape({ kind: "line", points: [x, y, toX, toY], color: this.color, width: this.lineWidth });
  }

  /** Draws a curve from one point to another, with two control points in between. */
  curve(x: number, y: number, ax: number, ay: number, bx: number, by: number, toX: number, toY: number) {
    const points = [x, y, ax, ay, bx, by, toX, toY];
    this.addShape({ kind: "curve", points, color: this.color, width: this.lineWidth });
  }

  /** Draws a rectangle. `x` and `y` are its lower left corner. */
  rect(x: number, y: number, width: number, height: number, isFilled = true) {
    this.roundRect(x, y, width, height, 0, isFilled);
  }

  roundRect(x: number, y: number, width: number, height: number, radius: number, isFilled = true) {
    this.addShape({ kind: "rect", x, y, width, height, radius, look: this.getLook(isFilled) });
  }

  circle(x: number, y: number, radius: number, isFilled = true) {
    this.addShape({ kind: "circle", x, y, radius, look: this.getLook(isFilled) });
  }

  private getLook(isFilled: boolean): ShapeLook {
    return isFilled ? { fill: this.fillColor, width: 0 } : { stroke: this.color, width: this.lineWidth };
  }

  private addShape(shape: Shape) {
    this.shapes.push(shape);
    this.redraw();
  }
}
