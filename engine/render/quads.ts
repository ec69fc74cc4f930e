import type { Batch, BatchableMeshElement, Batcher, BLEND_MODES, Matrix, Texture } from "pixi.js";
import { type Color, getAlpha, toRgb } from "../color";
import type { NodeView } from "./node_view";

/** Indexes of the corners that form the triangles of all quads. Shared by all, and only ever grows. */
let sharedIndices = new Uint16Array(0);

function getIndices(quadCount: number) {
  if (sharedIndices.length < quadCount * 6) {
    sharedIndices = new Uint16Array(quadCount * 12);
    for (let i = 0; i * 6 < sharedIndices.length; i++)
      sharedIndices.set([i * 4, i * 4 + 1, i * 4 + 2, i * 4, i * 4 + 2, i * 4 + 3], i * 6);
  }
  return sharedIndices;
}

/**
 * Quads with one texture and one color: an image, the letters of a text, the parts of a figure. Nearly
 * everything that the game shows consists of these, so that neighbors are drawn in one batch.
 */
export class Quads implements BatchableMeshElement {
  readonly batcherName = "default";
  readonly topology = "triangle-list";
  readonly packAsQuad = false;
  readonly attributeOffset = 0;
  readonly indexOffset = 0;
  readonly roundPixels = 0;
  // Plain arrays, because creating a screen full of small typed arrays takes five times as long.
  positions: number[] = [];
  uvs: number[] = [];
  indices = sharedIndices;
  attributeSize = 0;
  indexSize = 0;
  texture!: Texture;
  /** Whether the capacity has changed since the batches were last built. */
  isResized = true;
  /** Blue, green and red, in the order that the graphics card reads. */
  private tint = 0xffffff;
  private alpha = 1;
  /** Capacity in quads. Those not in use are collapsed to a point. */
  private capacity = 0;
  private usedCount = 0;
  private writtenCount = 0;

  // Set by the batcher.
  _textureId = 0;
  _attributeStart = 0;
  _indexStart = 0;
  _batcher!: Batcher;
  _batch!: Batch;

  constructor(private readonly view: NodeView) {}

  get count() {
    return this.usedCount;
  }

  get transform(): Matrix {
    return this.view.groupTransform;
  }

  get blendMode(): BLEND_MODES {
    return this.view.groupBlendMode;
  }

  /** Sets the color, including its alpha. `opacity` fades it further. */
  setColor(color: Color, opacity = 1) {
    const value = toRgb(color);
    this.tint = ((value & 0xff) << 16) | (value & 0xff00) | (value >> 16);
    this.alpha = getAlpha(color) * opacity;
  }

  get color() {
    return this.tint + (((this.view.groupAlpha * this.alpha * 255) | 0) << 24);
  }

  /**
   * Removes all quads and makes space for `count` new ones. The capacity changes in steps, so that the whole
   * screen isn't batched again when a number gains a digit.
   */
  reset(texture: Texture, count: number) {
    this.texture = texture;
    if (count > this.capacity || count * 4 < this.capacity) {
      this.isResized = true;
      this.capacity = count < 2 ? count : Math.ceil(count / 4) * 4;
      this.positions = new Array(this.capacity * 8).fill(0);
      this.uvs = new Array(this.capacity * 8).fill(0);
      this.indices = getIndices(this.capacity);
      this.attributeSize = this.capacity * 4;
      this.indexSize = this.capacity * 6;
    } else if (count < this.writtenCount) this.positions.fill(0, count * 8, this.writtenCount * 8);
    this.usedCount = this.writtenCount = count;
  }

  /** Shows nothing until the next call of `reset`. */
  clear() {
    this.usedCount = 0;
  }

  /** Sets an axis-aligned quad, y down: left, top, right and bottom edge, then the same in the texture. */
  setBox(
    index: number,
    left: number,
    top: number,
    right: number,
    bottom: number,
    u0: number,
    v0: number,
    u1: number,
    v1: number,
  ) {
    this.setCorner(index, 0, left, top, u0, v0);
    this.setCorner(index, 1, right, top, u1, v0);
    this.setCorner(index, 2, right, bottom, u1, v1);
    this.setCorner(index, 3, left, bottom, u0, v1);
  }

  setCorner(index: number, corner: 0 | 1 | 2 | 3, x: number, y: number, u: number, v: number) {
    const i = index * 8 + corner * 2;
    this.positions[i] = x;
    this.positions[i + 1] = y;
    this.uvs[i] = u;
    this.uvs[i + 1] = v;
  }
}
