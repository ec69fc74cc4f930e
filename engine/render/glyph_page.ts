import {
  ExtensionType,
  extensions,
  type GLTextureUploader,
  glUploadImageResource,
  ImageSource,
  Texture,
} from "pixi.js";
import type { Context2D } from "./paintings";

export const PAGE_SIZE = 1024;

/** A texture with many letters. Emojis keep their own colors, so they have separate pages. */
export class GlyphPage {
  readonly context: Context2D;
  readonly texture: Texture;
  private readonly source: PageSource;
  private x = 1;
  private y = 1;
  private rowHeight = 0;
  private isFull = false;

  constructor(readonly isColored: boolean) {
    const canvas = document.createElement("canvas");
    canvas.width = canvas.height = PAGE_SIZE;
    this.context = canvas.getContext("2d", { willReadFrequently: true }) as Context2D;
    this.source = new PageSource(this.context);
    this.texture = new Texture({ source: this.source });
  }

  /** Reserves space for a letter. Returns undefined if the page is full. */
  allocate(width: number, height: number) {
    if (this.x + width + 1 > PAGE_SIZE) {
      this.x = 1;
      this.y += this.rowHeight + 1;
      this.rowHeight = 0;
    }
    if (this.y + height + 1 > PAGE_SIZE) {
      this.isFull = true;
      return undefined;
    }
    const position = { x: this.x, y: this.y };
    this.x += width + 1;
    this.rowHeight = Math.max(this.rowHeight, height);
    this.source.add({ ...position, width, height });
    return position;
  }

  /** Uploads new letters to the graphics card, and then frees the canvas of a full page. */
  upload() {
    if (this.source.strips.length > 0) this.source.update();
    else if (this.isFull) this.context.canvas.width = 0;
  }
}

/** An area of letters that were painted next to each other. */
interface Strip {
  x: number;
  y: number;
  width: number;
  height: number;
}

class PageSource extends ImageSource {
  /** Areas that haven't been uploaded yet. */
  strips: Strip[] = [];

  constructor(readonly context: Context2D) {
    super({
      resource: context.canvas,
      alphaMode: "premultiply-alpha-on-upload",
      autoGarbageCollect: false,
    });
    this.uploadMethodId = "page";
  }

  add(strip: Strip) {
    const last = this.strips.at(-1);
    if (last?.y !== strip.y) return void this.strips.push(strip);
    last.width = strip.x + strip.width - last.x;
    last.height = Math.max(last.height, strip.height);
  }
}

/** Canvas to which new letters are copied for the upload. */
const stripContext = document.createElement("canvas").getContext("2d", {
  willReadFrequently: true,
}) as Context2D;

/**
 * Uploads only new letters after the first time, because uploading a whole page takes as long as the rest of
 * a frame. Uploads them as a canvas, because `getImageData` returns noise in browsers that prevent
 * fingerprinting.
 */
const uploadStrips: GLTextureUploader["upload"] = (source, texture, gl, version) => {
  const { context, strips } = source as PageSource;
  if (texture.width < 0) glUploadImageResource.upload(source, texture, gl, version);
  else
    for (const { x, y, width, height } of strips) {
      // Setting the size also clears the canvas.
      Object.assign(stripContext.canvas, { width, height });
      stripContext.drawImage(context.canvas, x, y, width, height, 0, 0, width, height);
      gl.texSubImage2D(texture.target, 0, x, y, texture.format, texture.type, stripContext.canvas);
    }
  strips.length = 0;
};

extensions.add({
  type: ExtensionType.TextureUploaderWebGL,
  name: "page",
  ref: { id: "page", upload: uploadStrips },
});
