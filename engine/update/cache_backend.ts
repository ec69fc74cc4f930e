import type { StorageBackend } from "./file_storage";

/* The page's service worker, `written_files_worker.js`, uses the same names. */
const CACHE_NAME = "written";
const FOLDER = "written/";
const INSTALLED_PAGE = "installed_page.html";

const WORKER_FILE = "written_files_worker.js";

/** MIME types by file extension. Browsers only run a script that has the right one. */
const MIME_TYPES: Record<string, string> = {
  html: "text/html; charset=utf-8",
  css: "text/css",
  js: "text/javascript",
  json: "application/json",
  svg: "image/svg+xml",
  woff: "font/woff",
  woff2: "font/woff2",
  mp3: "audio/mpeg",
};

const getMimeType = (name: string) =>
  MIME_TYPES[name.slice(name.lastIndexOf(".") + 1)] ?? "application/octet-stream";

/** Stores files in the browser's cache, where a service worker serves them instead of the installed ones. */
export class CacheBackend implements StorageBackend {
  private readonly base = new URL(FOLDER, document.baseURI).href;

  private constructor(private readonly cache: Cache) {}

  /**
   * Opens the browser's cache. Returns undefined if there is no cache or no service worker, as on pages
   * loaded without https.
   */
  static async open(): Promise<CacheBackend | undefined> {
    if (!globalThis.caches || !navigator.serviceWorker) return undefined;
    return caches.open(CACHE_NAME).then(
      (cache) => new CacheBackend(cache),
      () => undefined,
    );
  }

  async listNames() {
    const requests = await this.cache.keys();
    return requests.map(({ url }) => decodeURIComponent(url.slice(this.base.length)));
  }

  async read(name: string) {
    return (await this.cache.match(this.getAddress(name)))?.arrayBuffer();
  }

  async write(name: string, bytes: Uint8Array<ArrayBuffer>) {
    const headers = { "content-type": getMimeType(name) };
    await this.cache.put(this.getAddress(name), new Response(bytes, { headers }));
  }

  async remove(name: string) {
    await this.cache.delete(this.getAddress(name));
  }

  async setServing(on: boolean) {
    if (on) {
      // Remove the stored page, so that the service worker notes again which page the files belong to.
      await this.remove(INSTALLED_PAGE);
      await navigator.serviceWorker.register(new URL(WORKER_FILE, document.baseURI));
      await navigator.serviceWorker.ready;
    } else await (await navigator.serviceWorker.getRegistration())?.unregister();
  }

  private getAddress(name: string) {
    return this.base + name.split("/").map(encodeURIComponent).join("/");
  }
}
