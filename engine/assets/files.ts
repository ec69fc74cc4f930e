import { Pack } from "./pack";

/** Where the built resources lie: on the server for a browser, on the disk for Node. */
export interface Files {
  /** `anew` asks for the file itself, past whatever keeps copies on the way. */
  text(file: string, anew?: boolean): Promise<string>;
  bytes(file: string): Promise<ArrayBuffer>;
  /** An address for what fetches by itself, such as fonts and music. */
  address(file: string): string;
}

/** Reads the built resources below an address. Their names change with their content, so browsers keep them. */
export class WebFiles implements Files {
  constructor(private readonly base: string) {}

  async text(file: string, anew = false) {
    return (await this.fetch(file, anew ? "reload" : "default")).text();
  }

  async bytes(file: string) {
    return (await this.fetch(file)).arrayBuffer();
  }

  address(file: string) {
    return this.base + file;
  }

  private async fetch(file: string, cache: RequestCache = "default") {
    const answer = await fetch(this.base + file, { cache });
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
      pack = this.fetch(file);
      // A later call may have more luck.
      pack.catch(() => this.packs.delete(file));
      this.packs.set(file, pack);
    }
    return pack;
  }

  /** A download that was cut short stays with the browser for a year, so an unreadable one is fetched anew. */
  private async fetch(file: string) {
    const content = await this.files.text(file);
    try {
      return new Pack(content);
    } catch {
      return new Pack(await this.files.text(file, true));
    }
  }
}
