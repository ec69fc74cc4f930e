import { Pack } from "./pack";

/** Where the built resources lie: on the server for a browser, on the disk for Node. */
export interface Files {
  text(file: string): Promise<string>;
  bytes(file: string): Promise<ArrayBuffer>;
  /** An address for what fetches by itself, such as fonts and music. */
  address(file: string): string;
}

/** Reads the built resources below an address. Their names change with their content, so browsers keep them. */
export class WebFiles implements Files {
  constructor(private readonly base: string) {}

  async text(file: string) {
    return (await this.fetch(file)).text();
  }

  async bytes(file: string) {
    return (await this.fetch(file)).arrayBuffer();
  }

  address(file: string) {
    return this.base + file;
  }

  private async fetch(file: string) {
    const answer = await fetch(this.base + file);
    if (!answer.ok) throw new Error(`${this.base}${file} answered ${answer.status}`);
    return answer;
  }
}

/** Packs that were asked for, each fetched once. */
export class Packs {
  private readonly packs = new Map<string, Promise<Pack>>();

  constructor(private readonly files: Files) {}

  async text(file: string, name: string): Promise<string> {
    const text = (await this.open(file)).text(name);
    if (text === undefined) throw new Error(`${file} holds no "${name}"`);
    return text;
  }

  open(file: string) {
    let pack = this.packs.get(file);
    if (!pack) {
      pack = this.files.text(file).then((content) => new Pack(content));
      // A later call may have more luck.
      pack.catch(() => this.packs.delete(file));
      this.packs.set(file, pack);
    }
    return pack;
  }
}
