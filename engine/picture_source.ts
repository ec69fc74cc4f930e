import type { Figure } from "./figures/figure";

/** Provides the renderer with images and figures. The assets module implements it. */
export interface PictureSource {
  /** Returns the source of an image's SVG file. If undefined, a placeholder is drawn. */
  loadSvg(path: string): Promise<string | undefined>;
  /** Loads a figure. Everything that shows it shares the same object. */
  loadFigure(path: string): Promise<Figure>;
  /** Returns a figure immediately if it is already in memory, otherwise undefined. */
  findLoadedFigure(path: string): Figure | undefined;
}

const emptySource: PictureSource = {
  loadSvg: async () => undefined,
  loadFigure: async (path) => {
    throw new Error(`no figure at "${path}"`);
  },
  findLoadedFigure: () => undefined,
};

export let pictureSource = emptySource;

export function setPictureSource(source: PictureSource) {
  pictureSource = source;
}
