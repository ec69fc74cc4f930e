import type { Sound } from "../audio";
import type { Figure } from "../figures/figure";
import type { Prefab } from "../prefab";
import type { SpriteFrame } from "../sprite_frame";
import type { Files } from "./files";

/** A table or another record. */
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
    return this.files.address(this.file);
  }

  bytes(): Promise<ArrayBuffer> {
    return this.files.bytes(this.file);
  }
}

/** A font by the name that texts are drawn with. */
export class FontAsset {
  constructor(
    readonly path: string,
    readonly family: string,
  ) {}
}

/** What a load of each type answers. */
export interface AssetKinds {
  prefab: Prefab;
  scene: Prefab;
  frame: SpriteFrame;
  skeleton: Figure;
  font: FontAsset;
  /** Pictures know their looks by property; no path leads to a material yet. */
  material: never;
  audio: AudioClip;
  json: JsonAsset;
}
