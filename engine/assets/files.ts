import { downloadQueue } from "../download_queue";
import { Pack } from "./pack";

/** Reads the built resources, from the server in a browser and from disk in Node. */
export interface Files {
  /** Returns the text of a file. `reload` bypasses all caches. */
  readText(file: string, reload?: boolean): Promise<string>;
  readBytes(file: string): Promise<ArrayBuffer>;
  /** Address under which the browser's cache stores the file. */
  getAddress(file: string): string;
}

/** Milliseconds until a failed download is retried, doubled with each failure. */
const RETRY_DELAY_MS = 500;
/** Maximum delay between two attempts, in milliseconds. */
const MAX_RETRY_DELAY_MS = 5000;

/**
 * Repeats a request until it succeeds. There is no limit, because the caller can't continue without the
 * content.
 */
export async function retryUntilLoaded<Content>(load: () => Promise<Content | undefined>): Promise<Content> {
  for (let delay = RETRY_DELAY_MS; ; delay = Math.min(delay * 2, MAX_RETRY_DELAY_MS)) {
    const content = await load();
    if (content !== undefined) return content;
    await new Promise((resolve) => setTimeout(resolve, delay));
  }
}

/**
 * Matches browsers' messages for a file or script that failed to load. The error's type isn't enough, because
 * errors within a script can be type errors too.
 */
const NETWORK_ERROR_MESSAGES =
  /^(Failed to fetch|Load failed|NetworkError when|error loading dynamically imported|Importing a module script failed)/;

export const isNetworkError = (error: unknown) =>
  error instanceof TypeError && NETWORK_ERROR_MESSAGES.test(error.message);

/**
 * Downloads the built resources. All but the index are named after their content, so browsers can cache them.
 */
export class WebFiles implements Files {
  constructor(private readonly baseAddress: string) {
    downloadQueue.observeSpeed();
  }

  readText(file: string, reload = false) {
    const text = this.download(file, (response) => response.text(), reload ? "reload" : "default");
    downloadQueue.beginWait(text);
    const end = () => downloadQueue.endWait(text);
    text.then(end, end);
    return text;
  }

  /**
   * Downloads a sound. On a slow connection it waits for more important files, because the player never waits
   * for a sound.
   */
  async readBytes(file: string) {
    await downloadQueue.prefetch(this.getAddress(file), true);
    return this.download(file, (response) => response.arrayBuffer());
  }

  getAddress(file: string) {
    return this.baseAddress + file;
  }

  /**
   * Downloads a file. Retries if the connection or the server fails, because both recover. Other errors are
   * final.
   */
  private download<Content>(
    file: string,
    readBody: (response: Response) => Promise<Content>,
    cache: RequestCache = "default",
  ) {
    const address = this.baseAddress + file;
    return retryUntilLoaded(async () => {
      const response = await fetch(address, { cache }).catch(() => undefined);
      if (!response || response.status >= 500) return undefined;
      if (!response.ok) throw new Error(`${address} returned status ${response.status}`);
      return readBody(downloadQueue.trackResponse(response)).catch(() => undefined);
    });
  }
}

/** All requested packs. Each is downloaded only once. */
export class Packs {
  private readonly packsByFile = new Map<string, Promise<Pack>>();

  constructor(private readonly files: Files) {}

  async readText(file: string, name: string): Promise<string> {
    const text = (await this.load(file)).getText(name);
    if (text === undefined) throw new Error(`${file} does not contain "${name}"`);
    return text;
  }

  load(file: string) {
    let pack = this.packsByFile.get(file);
    if (!pack) {
      pack = this.download(file);
      // Forget a pack that failed to load, so that a later call tries again.
      pack.catch(() => this.packsByFile.delete(file));
      this.packsByFile.set(file, pack);
    }
    return pack;
  }

  /**
   * Prefetches a pack on a slow connection. On a fast one, the pack loads quickly enough when it is needed.
   */
  async prefetch(file: string) {
    if (downloadQueue.isSlow && !this.packsByFile.has(file))
      await downloadQueue.prefetch(this.files.getAddress(file));
  }

  /**
   * Downloads a pack. If it is unreadable, downloads it again without caches, because browsers keep a
   * truncated file for a year.
   */
  private async download(file: string) {
    const content = await this.files.readText(file);
    try {
      return new Pack(content);
    } catch {
      return new Pack(await this.files.readText(file, true));
    }
  }
}
