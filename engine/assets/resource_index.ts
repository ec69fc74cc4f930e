import { type Slice, SpriteFrame } from "../sprite_frame";

export type AssetType = "prefab" | "scene" | "frame" | "skeleton" | "font" | "material" | "audio" | "json";

/**
 * Width and height of a picture, then the four rims of one that is stretched, then how far it reaches beyond its
 * widget on each side.
 */
export type PictureSize = [width: number, height: number, ...rims: number[]];

/** The texts of one folder, which travel as one file. */
export interface PackInfo {
  file: string;
  folder: string;
  type: "frame" | "skeleton" | "json";
  /** What the folder holds; tables have no size. */
  names: Record<string, PictureSize | 0>;
}

/** What the build found in the resources folder; the one file that a start needs before all others. */
export interface ResourceIndex {
  packs: PackInfo[];
  /** Sounds by path, each a file of its own. */
  sounds: Record<string, string>;
  /** Paths of fonts; their letters come with the page's style sheet. */
  fonts: string[];
}

type Module = () => Promise<unknown>;

/** One thing that can be loaded. */
export interface Entry {
  /** Path and type: what the map of overrides and the counts of uses go by. */
  readonly id: string;
  readonly path: string;
  readonly type: AssetType;
  /** The file that holds it; a pack for pictures, figures and tables. */
  readonly file?: string;
  readonly size?: PictureSize;
  readonly module?: Module;
}

export function idOf(path: string, type: AssetType) {
  return `${path}@${type}`;
}

function rimsAt(size: PictureSize, at: number): Slice | undefined {
  const [left, top, right, bottom] = size.slice(at, at + 4);
  return left || top || right || bottom ? [left, top, right, bottom] : undefined;
}

export function frameFrom(path: string, size: PictureSize) {
  return new SpriteFrame(path, size[0], size[1], rimsAt(size, 2), rimsAt(size, 6));
}
