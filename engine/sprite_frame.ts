import type { Figure } from "./figures/figure";

/** Left, top, right and bottom rims that keep their size when a picture is stretched. */
export type Slice = readonly [left: number, top: number, right: number, bottom: number];

/** A picture by its path, with what the layout needs of it. The pixels come when it is first shown. */
export class SpriteFrame {
  constructor(
    readonly path: string,
    readonly width: number,
    readonly height: number,
    readonly slice?: Slice,
    /** How far the picture, mostly its shadow, reaches beyond the widget's own box on each side. */
    readonly outset?: Slice,
  ) {}

  /** Size of the node that shows the picture at its own size. */
  get boxWidth() {
    return this.outset ? this.width - this.outset[0] - this.outset[2] : this.width;
  }

  get boxHeight() {
    return this.outset ? this.height - this.outset[1] - this.outset[3] : this.height;
  }
}

type Finder = (path: string) => SpriteFrame | undefined;

let find: Finder = () => undefined;
const frames = new Map<string, SpriteFrame>();

/** Tells where sizes of pictures are looked up; the assets do it when their index is there. */
export function setFrameFinder(finder: Finder) {
  find = finder;
  frames.clear();
}

/** The frame of a path. A path without a picture gets a frame of usual size, and the picture a stand-in. */
export function frameOf(path: string): SpriteFrame {
  let frame = frames.get(path);
  if (!frame) {
    frame = find(path) ?? new SpriteFrame(path, 100, 100);
    frames.set(path, frame);
  }
  return frame;
}

/** What screens to come are sure to show; the picture paints it when it has time. */
export const soonShown: (SpriteFrame | Figure)[] = [];
