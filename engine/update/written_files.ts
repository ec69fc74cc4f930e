/** Where bytes outlive the program, by name. */
export interface Shelf {
  names(): Promise<string[]>;
  read(name: string): Promise<ArrayBuffer | undefined>;
  write(name: string, bytes: Uint8Array<ArrayBuffer>): Promise<void>;
  remove(name: string): Promise<void>;
  /** Whether, from the next start on, the files in the search paths come before those that the game came with. */
  serve(on: boolean): Promise<void>;
}

const SEARCH_PATHS = "search_paths.json";

/** The files that the game itself has put on the device. Without a shelf there are none, and there never will be. */
export class WrittenFiles {
  private shelf: Shelf | undefined;
  private names = new Set<string>();
  private paths: readonly string[] = [];

  async open(shelf: Shelf) {
    this.names = new Set(await shelf.names());
    this.shelf = shelf;
    this.paths = JSON.parse((await this.text(SEARCH_PATHS)) ?? "[]");
  }

  get isOpen() {
    return this.shelf !== undefined;
  }

  /** Folders, each with its "/", in which a file is looked for before it is taken from the installed ones. */
  get searchPaths() {
    return this.paths;
  }

  async setSearchPaths(paths: readonly string[]) {
    await this.write(SEARCH_PATHS, new TextEncoder().encode(JSON.stringify(paths)));
    await this.shelf?.serve(paths.length > 0);
    this.paths = paths;
  }

  /** Whether anything lies in a folder. */
  has(folder: string) {
    return this.in(folder).length > 0;
  }

  async text(name: string): Promise<string | undefined> {
    const bytes = this.names.has(name) ? await this.shelf?.read(name) : undefined;
    return bytes && new TextDecoder().decode(bytes);
  }

  /** The file of that name in the first search path that has one. */
  async find(name: string): Promise<string | undefined> {
    const path = this.paths.find((folder) => this.names.has(folder + name));
    return path === undefined ? undefined : this.text(path + name);
  }

  async write(name: string, bytes: Uint8Array<ArrayBuffer>) {
    if (!this.shelf) throw new Error("this device keeps no files");
    await this.shelf.write(name, bytes);
    this.names.add(name);
  }

  async removeFolder(folder: string) {
    for (const name of this.in(folder)) {
      await this.shelf?.remove(name);
      this.names.delete(name);
    }
  }

  private in(folder: string) {
    return [...this.names].filter((name) => name.startsWith(folder));
  }
}

export const written = new WrittenFiles();
