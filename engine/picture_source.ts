import type { Figure } from "./figures/figure";

/** Provides the renderer with what it draws. The assets module implements it. */
export interface PictureSource {
  /** Text of an image's SVG file; undefined if there is none, then a placeholder is drawn. */
  svg(path: string): Promise<string | undefined>;
  /** Figure shared by everything that shows it. */
  figure(path: string): Promise<Figure>;
  /** The same figure without waiting, if it is already in memory. */
  figureAtHand(path: string): Figure | undefined;
}

const nowhere: PictureSource = {
  svg: async () => undefined,
  figure: async (path) => {
    throw new Error(`no figure at "${path}"`);
  },
  figureAtHand: () => undefined,
};

export let pictureSource = nowhere;

export function setPictureSource(source: PictureSource) {
  pictureSource = source;
}
