import { clock } from "../clock";
import { SpriteFrame } from "../sprite_frame";

const TIMEOUT_MS = 20_000;
/** Milliseconds until an image that couldn't be loaded is requested again. */
const RETRY_DELAY_MS = 10_000;

/** HTTP statuses "Not Found" and "Gone". */
const NOT_FOUND_STATUSES = [404, 410];

interface RemoteFile {
  bytes: number;
  text: string;
  /** Only set for images. */
  frame?: SpriteFrame;
}

/** Thrown if the server doesn't have the file, or if it isn't an image. Other failures may be temporary. */
class NotFoundError extends Error {}

interface Failure {
  error: unknown;
  /** `clock.steady` time from which the image may be requested again. */
  retryAt: number;
}

/** Files from other servers, such as avatars and replays. Each is downloaded once, until the next `clear`. */
export class Remote {
  private readonly files = new Map<string, Promise<RemoteFile>>();
  /** Images that couldn't be loaded, by address. */
  private readonly failures = new Map<string, Failure>();
  private _bytes = 0;

  get fileCount() {
    return this.files.size;
  }

  /** Total size of the files as downloaded. */
  get totalBytes() {
    return this._bytes;
  }

  clear() {
    this.files.clear();
    this.failures.clear();
    this._bytes = 0;
  }

  async loadText(address: string): Promise<string> {
    return (await this.loadOnce(address, readText)).text;
  }

  async loadFrame(address: string): Promise<SpriteFrame> {
    return (await this.loadImage(address)).frame as SpriteFrame;
  }

  /** Returns an image as SVG source, like all other images; undefined if the server doesn't have it. */
  async loadSvg(address: string): Promise<string | undefined> {
    try {
      return (await this.loadImage(address)).text;
    } catch (error) {
      if (error instanceof NotFoundError) return undefined;
      throw error;
    }
  }

  /** Loads an image. Throws the last error again, without a request, until `retryAt`. */
  private async loadImage(address: string): Promise<RemoteFile> {
    const failure = this.failures.get(address);
    if (failure && clock.steady() < failure.retryAt) throw failure.error;
    try {
      return await this.loadOnce(address, readImage);
    } catch (error) {
      const delay = error instanceof NotFoundError ? Number.POSITIVE_INFINITY : RETRY_DELAY_MS;
      this.failures.set(address, { error, retryAt: clock.steady() + delay });
      throw error;
    }
  }

  private loadOnce(
    address: string,
    read: (address: string, response: Response) => Promise<RemoteFile>,
  ): Promise<RemoteFile> {
    const key = `${read.name} ${address}`;
    const cached = this.files.get(key);
    if (cached) return cached;
    const file = requestFile(address).then((response) => read(address, response));
    this.files.set(key, file);
    file.then(
      ({ bytes }) => {
        if (this.files.get(key) === file) this._bytes += bytes;
      },
      () => this.files.delete(key),
    );
    return file;
  }
}

export function isAddress(path: string) {
  return /^https?:\/\//i.test(path);
}

async function requestFile(address: string): Promise<Response> {
  if (!isAddress(address)) throw new Error(`"${address}" is not a web address`);
  // Don't send the page's address, because the requested one may come from another player. By default, browsers only send
  // cookies and passwords to the game's own server, which may need the host's password.
  const response = await fetch(address, {
    referrerPolicy: "no-referrer",
    signal: AbortSignal.timeout(TIMEOUT_MS),
  }).catch((error) => {
    throw new Error(`${address} cannot be reached: ${error.message}`);
  });
  if (response.ok) return response;
  const FailureError = NOT_FOUND_STATUSES.includes(response.status) ? NotFoundError : Error;
  throw new FailureError(`${address} returned status ${response.status}`);
}

async function readText(_address: string, response: Response): Promise<RemoteFile> {
  const bytes = await response.arrayBuffer();
  return { bytes: bytes.byteLength, text: new TextDecoder().decode(bytes) };
}

async function readImage(address: string, response: Response): Promise<RemoteFile> {
  const file = await response.blob();
  const type = file.type.match(/^image\/[\w.+-]+/)?.[0];
  if (!type) throw new NotFoundError(`${address} is not an image`);
  const { width, height } = await measureImage(file);
  const data = `data:${type};base64,${encodeBase64(new Uint8Array(await file.arrayBuffer()))}`;
  const text = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><image width="${width}" height="${height}" href="${data}"/></svg>`;
  return { bytes: file.size, text, frame: new SpriteFrame(address, width, height) };
}

async function measureImage(file: Blob) {
  // Use a default size without a browser, where the image isn't shown.
  if (!globalThis.createImageBitmap) return { width: 100, height: 100 };
  const bitmap = await createImageBitmap(file);
  const { width, height } = bitmap;
  bitmap.close();
  return { width, height };
}

function encodeBase64(bytes: Uint8Array) {
  let binary = "";
  for (const byte of bytes) binary += String.fromCharCode(byte);
  return btoa(binary);
}
