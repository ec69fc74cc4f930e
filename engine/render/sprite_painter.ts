import type { Texture } from "pixi.js";
import { toGray } from "../color";
import type { Borders, SpriteFrame } from "../sprite_frame";
import type { Sprite } from "../widgets/sprite";
import { PaintedPainter } from "./painted_painter";
import { registerPainter } from "./painter";
import { loadArtwork } from "./picture_artwork";
import { Quads } from "./quads";

/** A rectangle in the node's coordinates, but with y pointing down. */
interface Area {
  left: number;
  top: number;
  width: number;
  height: number;
}

class SpritePainter extends PaintedPainter<Sprite> {
  private readonly quads = new Quads(this.view);
  private texture!: Texture;

  draw() {
    const { frame, gray, mode, color } = this.visual;
    const { node } = this.view;
    const { x: left, y, width, height } = node.box;
    this.drawnQuads = [this.quads];
    this.quads.clear();
    if (!frame || width === 0 || height === 0) return this.suspend();
    const isStretched = mode === "simple" || mode === "filled";
    const stretch = isStretched ? Math.max(width / frame.boxWidth, height / frame.boxHeight) : 1;
    const key = `${frame.path}${gray ? " grey" : ""}`;
    const texture = this.getTexture(key, () => loadArtwork(frame, gray), stretch);
    if (!texture) return;
    this.texture = texture;
    this.quads.setColor(gray ? toGray(color) : color);
    const box = { left, top: -y - height, width, height };
    const area = frame.outset ? addOutset(box, frame, mode === "sliced") : box;
    if (mode === "sliced" && frame.slice) this.drawSliced(area, frame, frame.slice);
    else if (mode === "tiled") this.drawTiled(area, frame);
    else if (mode === "filled") this.drawFilled(area);
    else this.drawSimple(area);
  }

  private drawSimple({ left, top, width, height }: Area) {
    this.quads.reset(this.texture, 1);
    this.quads.setBox(0, left, top, left + width, top + height, 0, 0, 1, 1);
  }

  /**
   * Stretches an image whose borders keep their size. If the box is smaller than the borders, they shrink
   * evenly, so that corners stay round.
   */
  private drawSliced(area: Area, frame: { width: number; height: number }, [l, t, r, b]: Borders) {
    const borderScale = Math.min(1, area.width / (l + r || 1), area.height / (t + b || 1));
    const { left, top, width, height } = area;
    const xs = [left, left + l * borderScale, left + width - r * borderScale, left + width];
    const ys = [top, top + t * borderScale, top + height - b * borderScale, top + height];
    const us = [0, l / frame.width, 1 - r / frame.width, 1];
    const vs = [0, t / frame.height, 1 - b / frame.height, 1];
    this.quads.reset(this.texture, 9);
    for (let i = 0; i < 9; i++) {
      const x = i % 3;
      const y = (i - x) / 3;
      this.quads.setBox(i, xs[x], ys[y], xs[x + 1], ys[y + 1], us[x], vs[y], us[x + 1], vs[y + 1]);
    }
  }

  /** Repeats the image from the upper left corner, and crops it at the right and lower edges. */
  private drawTiled({ left, top, width, height }: Area, frame: { width: number; height: number }) {
    const columns = Math.ceil(width / frame.width - 1e-6);
    const rows = Math.ceil(height / frame.height - 1e-6);
    this.quads.reset(this.texture, columns * rows);
    for (let i = 0; i < columns * rows; i++) {
      const x = (i % columns) * frame.width;
      const y = Math.floor(i / columns) * frame.height;
      const right = Math.min(width, x + frame.width);
      const bottom = Math.min(height, y + frame.height);
      const u = (right - x) / frame.width;
      const v = (bottom - y) / frame.height;
      this.quads.setBox(i, left + x, top + y, left + right, top + bottom, 0, 0, u, v);
    }
  }

  private drawFilled(area: Area) {
    const { fillKind, fillStart, fillRange } = this.visual;
    const from = Math.min(fillStart, fillStart + fillRange);
    const to = Math.max(fillStart, fillStart + fillRange);
    if (from === to) return;
    if (fillKind === "radial") return this.drawSector(area, from, Math.min(to, from + 1));
    const { left, top, width, height } = area;
    const start = Math.max(0, from);
    const end = Math.min(1, to);
    this.quads.reset(this.texture, 1);
    if (fillKind === "horizontal")
      this.quads.setBox(0, left + start * width, top, left + end * width, top + height, start, 0, end, 1);
    else
      this.quads.setBox(
        0,
        left,
        top + (1 - end) * height,
        left + width,
        top + (1 - start) * height,
        0,
        1 - end,
        1,
        1 - start,
      );
  }

  /**
   * Draws a sector of the image, split at the corners of the box. Its angles are shares of a full turn,
   * counterclockwise from the right.
   */
  private drawSector({ left, top, width, height }: Area, fromTurn: number, toTurn: number) {
    const cuts = [fromTurn];
    for (let corner = Math.floor(fromTurn * 4 - 0.5) + 1.5; corner / 4 < toTurn; corner++)
      cuts.push(corner / 4);
    cuts.push(toTurn);
    this.quads.reset(this.texture, cuts.length - 1);
    const setCorner = (at: number, corner: 0 | 1 | 2 | 3, u: number, v: number) =>
      this.quads.setCorner(at, corner, left + u * width, top + v * height, u, v);
    for (let i = 0; i + 1 < cuts.length; i++) {
      const [u0, v0] = findEdgePoint(cuts[i]);
      const [u1, v1] = findEdgePoint(cuts[i + 1]);
      setCorner(i, 0, 0.5, 0.5);
      setCorner(i, 1, u0, v0);
      setCorner(i, 2, u1, v1);
      setCorner(i, 3, 0.5, 0.5);
    }
  }
}

/** Returns the box including the margin that the image needs around it, usually for its shadow. */
function addOutset({ left, top, width, height }: Area, frame: SpriteFrame, isSliced: boolean): Area {
  const [l, t, r, b] = frame.outset as Borders;
  const x = isSliced ? 1 : width / frame.boxWidth;
  const y = isSliced ? 1 : height / frame.boxHeight;
  return { left: left - l * x, top: top - t * y, width: width + (l + r) * x, height: height + (t + b) * y };
}

/**
 * Returns where a ray from the center meets the edge of a box of size 1, with y pointing down. The ray's
 * angle is a share of a full turn.
 */
function findEdgePoint(turn: number): [number, number] {
  const x = Math.cos(turn * 2 * Math.PI);
  const y = -Math.sin(turn * 2 * Math.PI);
  const reach = 0.5 / Math.max(Math.abs(x), Math.abs(y));
  return [0.5 + x * reach, 0.5 + y * reach];
}

registerPainter("sprite", SpritePainter);
