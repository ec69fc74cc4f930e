import { type Borders, SpriteFrame } from "../sprite_frame";

export type AssetType = "prefab" | "scene" | "frame" | "skeleton" | "font" | "material" | "audio" | "json";

/**
 * Width and height of an image. Then its borders that don't stretch, and how far it extends beyond its
 * widget, each as four numbers: left, top, right, bottom.
 */
export type ImageSize = [width: number, height: number, ...rims: number[]];

/** The files of one folder, joined into one file. */
export interface PackInfo {
  file: string;
  folder: string;
  type: "frame" | "skeleton" | "json";
  /** Size of each image or figure, by name; 0 for tables. */
  names: Record<string, ImageSize | 0>;
}

/**
 * Contents of the resources folder, as found by the build. The game loads this index before all other files.
 */
export interface ResourceIndex {
  packs: PackInfo[];
  /** File of each sound, by path. */
  sounds: Record<string, string>;
  /** Paths of fonts. The page's style sheet names their files, and `glyphs.ts` loads those that texts need. */
  fonts: string[];
}

type Module = () => Promise<unknown>;

/** An asset that can be loaded. */
export interface Entry {
  /** Path and type, such as "images/kit/panel@frame". */
  readonly id: string;
  readonly path: string;
  readonly type: AssetType;
  /** The file that contains the asset. For images, figures and tables this is a pack. */
  readonly file?: string;
  readonly size?: ImageSize;
  readonly module?: Module;
}

export function getAssetId(path: string, type: AssetType) {
  return `${path}@${type}`;
}

function readEdges(size: ImageSize, start: number): Borders | undefined {
  const [left, top, right, bottom] = size.slice(start, start + 4);
  return left || top || right || bottom ? [left, top, right, bottom] : undefined;
}

export function createFrame(path: string, size: ImageSize) {
  return new SpriteFrame(path, size[0], size[1], readEdges(size, 2), readEdges(size, 6));
}
