/** Persistent storage for files, by name. */
export interface StorageBackend {
  listNames(): Promise<string[]>;
  read(name: string): Promise<ArrayBuffer | undefined>;
  write(name: string, bytes: Uint8Array<ArrayBuffer>): Promise<void>;
  remove(name: string): Promise<void>;
  /** Sets whether the files in the search paths replace the installed ones from the game's next start. */
  setServing(on: boolean): Promise<void>;
}

const SEARCH_PATHS_FILE = "search_paths.json";

/** Files that the game itself has stored on the device. Stays empty unless it is opened with a backend. */
export class FileStorage {
  private backend: StorageBackend | undefined;
  private names = new Set<string>();
  private paths: readonly string[] = [];

  async open(backend: StorageBackend) {
    this.names = new Set(await backend.listNames());
    this.backend = backend;
    this.paths = JSON.parse((await this.readText(SEARCH_PATHS_FILE)) ?? "[]");
  }

  get isOpen() {
    return this.backend !== undefined;
  }

  /** Folders, each with a trailing "/", that are searched before the installed files. */
  get searchPaths() {
    return this.paths;
  }

  async setSearchPaths(paths: readonly string[]) {
    await this.write(SEARCH_PATHS_FILE, new TextEncoder().encode(JSON.stringify(paths)));
    await this.backend?.setServing(paths.length > 0);
    this.paths = paths;
  }

  hasFiles(folder: string) {
    return this.listFiles(folder).length > 0;
  }

  async readText(name: string): Promise<string | undefined> {
    const bytes = this.names.has(name) ? await this.backend?.read(name) : undefined;
    return bytes && new TextDecoder().decode(bytes);
  }

  /** Returns the text of the file from the first search path that contains it. */
  async findText(name: string): Promise<string | undefined> {
    const path = this.paths.find((folder) => this.names.has(folder + name));
    return path === undefined ? undefined : this.readText(path + name);
  }

  async write(name: string, bytes: Uint8Array<ArrayBuffer>) {
    if (!this.backend) throw new Error("this browser cannot store files");
    await this.backend.write(name, bytes);
    this.names.add(name);
  }

  async removeFolder(folder: string) {
    for (const name of this.listFiles(folder)) {
      await this.backend?.remove(name);
      this.names.delete(name);
    }
  }

  private listFiles(folder: string) {
    return [...this.names].filter((name) => name.startsWith(folder));
  }
}

export const fileStorage = new FileStorage();
