import type { Sound } from "../audio";
import type { Figure } from "../figures/figure";
import type { Prefab } from "../prefab";
import type { SpriteFrame } from "../sprite_frame";
import type { Files } from "./files";

/** A table or other JSON data. */
export class JsonAsset {
  constructor(
    readonly path: string,
    readonly json: unknown,
  ) {}

  get name() {
    return this.path.slice(this.path.lastIndexOf("/") + 1);
  }
}

export class AudioClip implements Sound {
  constructor(
    readonly path: string,
    private readonly file: string,
    private readonly files: Files,
  ) {}

  get address() {
    return this.files.getAddress(this.file);
  }

  loadBytes(): Promise<ArrayBuffer> {
    return this.files.readBytes(this.file);
  }
}

/** A font, with the family name that texts use. */
export class FontAsset {
  constructor(
    readonly path: string,
    readonly family: string,
  ) {}
}

/** Class of a loaded asset, by type. */
export interface AssetKinds {
  prefab: Prefab;
  scene: Prefab;
  frame: SpriteFrame;
  skeleton: Figure;
  font: FontAsset;
  /** There are no material files: effects such as gray images are properties of the components. */
  material: never;
  audio: AudioClip;
  json: JsonAsset;
}
