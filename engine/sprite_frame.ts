import type { Figure } from "./figures/figure";

/** Left, top, right and bottom borders that keep their size when an image is stretched. */
export type Borders = readonly [left: number, top: number, right: number, bottom: number];

/**
 * An image by path, with the sizes that the layout needs. The renderer loads the image itself when it has to
 * paint it.
 */
export class SpriteFrame {
  constructor(
    readonly path: string,
    readonly width: number,
    readonly height: number,
    readonly slice?: Borders,
    /** How far the image, usually its shadow, extends beyond the widget's box on each side. */
    readonly outset?: Borders,
  ) {}

  /** Width of the node that shows the image at its natural size. */
  get boxWidth() {
    return this.outset ? this.width - this.outset[0] - this.outset[2] : this.width;
  }

  get boxHeight() {
    return this.outset ? this.height - this.outset[1] - this.outset[3] : this.height;
  }
}

type Finder = (path: string) => SpriteFrame | undefined;

let frameFinder: Finder = () => undefined;
const frames = new Map<string, SpriteFrame>();

/** Sets the function that looks up image sizes. The assets module does this once its index has loaded. */
export function setFrameFinder(finder: Finder) {
  frameFinder = finder;
  frames.clear();
}

/** Returns the frame for a path. If it has no image, the frame gets a default size and a placeholder. */
export function getFrame(path: string): SpriteFrame {
  let frame = frames.get(path);
  if (!frame) {
    frame = frameFinder(path) ?? new SpriteFrame(path, 100, 100);
    frames.set(path, frame);
  }
  return frame;
}

/** Images and figures that later screens are sure to show. The renderer paints them when it has time. */
export const prepaintQueue: (SpriteFrame | Figure)[] = [];
