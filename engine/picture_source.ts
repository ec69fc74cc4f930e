import type { Figure } from "./figures/figure";

/** Where the picture gets what it draws. The assets stand behind it. */
export interface PictureSource {
  /** The text of a picture's file; nothing where there is none, then a stand-in is drawn. */
  svg(path: string): Promise<string | undefined>;
  /** A figure that is shared by all who show it. */
  figure(path: string): Promise<Figure>;
  /** The same figure at once, where it is in memory already. */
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
