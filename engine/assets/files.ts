import { traffic } from "../traffic";
import { Pack } from "./pack";

/** Where the built resources lie: on the server for a browser, on the disk for Node. */
export interface Files {
  /** `anew` asks for the file itself, past whatever keeps copies on the way. */
  text(file: string, anew?: boolean): Promise<string>;
  bytes(file: string): Promise<ArrayBuffer>;
  /** An address by which the browser's store knows it. */
  address(file: string): string;
}

/** Milliseconds until what did not come is asked for again: twice as long each time, up to the longest. */
const PAUSE = 500;
const LONGEST_PAUSE = 5000;

/** Asks until something comes: a line that is cut comes back, and whoever needs it waits. */
export async function askUntilThere<Content>(ask: () => Promise<Content | undefined>): Promise<Content> {
  for (let pause = PAUSE; ; pause = Math.min(pause * 2, LONGEST_PAUSE)) {
    const content = await ask();
    if (content !== undefined) return content;
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

/** How browsers begin when a file or a script did not come. Mistakes in a script are type errors, too. */
const LOSSES =
  /^(Failed to fetch|Load failed|NetworkError when|error loading dynamically imported|Importing a module script failed)/;

export const isLost = (error: unknown) => error instanceof TypeError && LOSSES.test(error.message);

/** Reads the built resources below an address. Their names change with their content, so browsers keep them. */
export class WebFiles implements Files {
  constructor(private readonly base: string) {
    traffic.watch();
  }

  text(file: string, anew = false) {
    const text = this.read(file, (answer) => answer.text(), anew ? "reload" : "default");
    traffic.expect(text);
    const end = () => traffic.end(text);
    text.then(end, end);
    return text;
  }

  /** Sounds. Nobody waits for one, but a good line brings it in time. */
  async bytes(file: string) {
    await traffic.store(this.address(file), true);
    return this.read(file, (answer) => answer.arrayBuffer());
  }

  address(file: string) {
    return this.base + file;
  }

  /** What the server refuses never comes. One that is in trouble itself, or starts anew behind a proxy, recovers. */
  private read<Content>(
    file: string,
    take: (answer: Response) => Promise<Content>,
    cache: RequestCache = "default",
  ) {
    const address = this.base + file;
    return askUntilThere(async () => {
      const answer = await fetch(address, { cache }).catch(() => undefined);
      if (!answer || answer.status >= 500) return undefined;
      if (!answer.ok) throw new Error(`${address} answered ${answer.status}`);
      return take(traffic.listen(answer)).catch(() => undefined);
    });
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

  /** Before a pack is opened that nobody waits for. On a good line it comes at once, so that the next screen is whole. */
  async prepare(file: string) {
    if (traffic.isNarrow && !this.packs.has(file)) await traffic.store(this.files.address(file));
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
