import { unzipSync } from "fflate";
import { md5 } from "js-md5";
import { fileStorage } from "./file_storage";
import { compareVersions, isSafePath, type Manifest, type ManifestFile, parseManifest } from "./manifest";

export const MANIFEST_FILE = "project.manifest";

/** Maximum milliseconds for the download of one file. */
const TIMEOUT_MS = 120_000;

/** A newer version of the game. */
export interface Update {
  readonly version: string;
  /** Size of the files to download. */
  readonly bytes: number;
}

export interface UpdateProgress {
  done: number;
  total: number;
  /** The file that was downloaded last. */
  file: string;
}

type Package = Update & {
  text: string;
  manifest: Manifest;
  files: [name: string, file: ManifestFile][];
  /** Target folder, named after a hash of the manifest. */
  folder: string;
};

export interface UpdaterOptions {
  /** Folder that contains a folder for each update. */
  folder: string;
  /** Number of files that are downloaded at the same time. */
  maxParallelDownloads?: number;
  /**
   * Whether updates may come from addresses without https. Off by default, because updates contain scripts,
   * which could be changed on the way.
   */
  allowHttp?: boolean;
}

/**
 * Updates the files of the game. A package is installed completely or not at all: one invalid file makes the
 * update fail, and the files in use stay untouched.
 */
export class Updater {
  /** Folders of the finished update, to be searched before all others. */
  searchPaths: string[] = [];
  private readonly local: Manifest;

  /** `manifest` is the text of the manifest of the files in use. */
  constructor(
    manifest: string,
    private readonly options: UpdaterOptions,
  ) {
    this.local = parseManifest(manifest);
  }

  /**
   * Returns the update if there is a newer version. Fails if the latest version can't be determined, or if
   * the update is invalid.
   */
  async check(): Promise<Update | undefined> {
    const { local } = this;
    const { version: offered } = JSON.parse(
      await this.downloadText(local.remoteVersionUrl),
    ) as Partial<Manifest>;
    if (compareVersions(local.version, String(offered)) >= 0) return undefined;
    const text = await this.downloadText(local.remoteManifestUrl);
    const manifest = parseManifest(text);
    const folder = `${this.options.folder}${md5(text)}/`;
    // Ignore a package that is already in use, even if its version number suggests that it is newer.
    if (fileStorage.searchPaths.includes(folder)) return undefined;
    const files = Object.entries(manifest.assets).filter(
      ([name, file]) => local.assets[name]?.md5 !== file.md5,
    );
    const bytes = files.reduce((sum, [, { size = 0 }]) => sum + size, 0);
    const found: Package = { version: manifest.version, bytes, text, manifest, files, folder };
    return found;
  }

  /** Downloads the update that `check` found. It takes effect once its search paths are set. */
  async update(found: Update, progress: (progress: UpdateProgress) => void) {
    const { folder, text, manifest } = found as Package;
    await fileStorage.removeFolder(folder);
    try {
      await this.downloadAll(found as Package, progress);
      await fileStorage.write(folder + MANIFEST_FILE, new TextEncoder().encode(text));
    } catch (error) {
      await fileStorage.removeFolder(folder);
      throw error;
    }
    this.searchPaths = [...(manifest.searchPaths ?? []).map((path) => folder + path), folder];
  }

  private async downloadAll(
    { files, bytes: total, folder }: Package,
    progress: (progress: UpdateProgress) => void,
  ) {
    const waiting = [...files];
    let downloadedBytes = 0;
    const downloadWaitingFiles = async () => {
      for (let next = waiting.shift(); next; next = waiting.shift()) {
        const [name, file] = next;
        try {
          await this.downloadFile(name, file, folder);
        } catch (error) {
          // Cancel the downloads that haven't started yet.
          waiting.length = 0;
          throw error;
        }
        downloadedBytes += file.size ?? 0;
        progress({ done: downloadedBytes, total, file: name });
      }
    };
    const results = await Promise.allSettled(
      Array.from({ length: this.options.maxParallelDownloads || 8 }, downloadWaitingFiles),
    );
    const failure = results.find((end) => end.status === "rejected");
    if (failure) throw failure.reason;
  }

  private async downloadFile(name: string, { md5: digest, compressed }: ManifestFile, folder: string) {
    const path = name.split("/").map(encodeURIComponent).join("/");
    const bytes = await this.downloadBytes(this.local.packageUrl + path);
    if (md5(bytes) !== digest.toLowerCase()) throw new Error(`"${name}" does not match its MD5 digest`);
    if (!compressed) return fileStorage.write(folder + name, bytes);
    const targetFolder = folder + name.slice(0, name.lastIndexOf("/") + 1);
    const parts = Object.entries(unzipSync(bytes)).filter(([part]) => !part.endsWith("/"));
    for (const [part] of parts)
      if (!isSafePath(part)) throw new Error(`"${part}" points outside the archive "${name}"`);
    for (const [part, content] of parts)
      await fileStorage.write(targetFolder + part, new Uint8Array(content));
  }

  private async downloadText(address: string) {
    return new TextDecoder().decode(await this.downloadBytes(address));
  }

  private async downloadBytes(address: string) {
    if (!(this.options.allowHttp ? /^https?:/ : /^https:/).test(address))
      throw new Error(`updates are not allowed from "${address}"`);
    const response = await fetch(address, {
      cache: "no-cache",
      credentials: "omit",
      referrerPolicy: "no-referrer",
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    if (!response.ok) throw new Error(`${address} returned status ${response.status}`);
    return new Uint8Array(await response.arrayBuffer());
  }
}
