import { clock } from "./clock";

/** Milliseconds. */
const ALIVE = 3000;
/** Milliseconds between two looks at who waits. */
const PAUSE = 250;
/** Milliseconds after which a wait, or a download without news, holds up nobody any more. */
const LONGEST = 60_000;
/** Milliseconds: short answers come through beside a file. For all else it is cut off, and begins again later. */
const SHORT = 1000;
/** Bytes a second: a line is narrow that brings so many files in a row more slowly. One alone may wait for the processor. */
const NARROW = 80_000;
const IN_A_ROW = 3;
/** Bytes: smaller files tell nothing. */
const TELLING = 20_000;

type Errand = (cut: AbortSignal) => Promise<void>;

/**
 * The player's line. A narrow one carries first what he waits for. Sounds, signs that he can't read, and screens that
 * he may open later come one by one when nobody waits for anything.
 */
export class Traffic {
  private slowFiles = 0;
  /** Since when, by who waits. */
  private readonly awaited = new Map<object, number>();
  private readonly waiting: Errand[] = [];
  private current: { cut: AbortController; since: number } | undefined;
  /** Files on their way to the browser's store, or there. */
  private readonly stored = new Map<string, Promise<void>>();
  private heard = Number.NEGATIVE_INFINITY;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** Something has come in the last moments. */
  get isAlive() {
    return clock.steady() - this.heard < ALIVE;
  }

  /** From now on, and looking back, each file tells how wide the line is. */
  watch() {
    new PerformanceObserver((list) => {
      for (const file of list.getEntries()) this.judge(file as PerformanceResourceTiming);
    }).observe({ type: "resource", buffered: true });
  }

  /** What comes from the browser's store has no size, and music is fetched no faster than it plays. */
  judge({
    transferSize,
    responseStart,
    responseEnd,
    initiatorType,
  }: Pick<PerformanceResourceTiming, "transferSize" | "responseStart" | "responseEnd" | "initiatorType">) {
    if (!(transferSize >= TELLING) || initiatorType === "audio") return;
    const isSlow = transferSize / (responseEnd - responseStart) < NARROW / 1000;
    this.slowFiles = isSlow ? this.slowFiles + 1 : 0;
  }

  get isNarrow() {
    return this.slowFiles >= IN_A_ROW;
  }

  /** Passes on what a file's answer brings, and on a narrow line notes when. */
  listen(answer: Response) {
    if (!this.isNarrow) return answer;
    const note = (part: Uint8Array, passOn: TransformStreamDefaultController) => {
      this.heard = clock.steady();
      passOn.enqueue(part);
    };
    return new Response(answer.body?.pipeThrough(new TransformStream({ transform: note })));
  }

  /** The player waits for something, until its `end`. */
  expect(by: object) {
    this.awaited.set(by, clock.steady());
  }

  end(by: object) {
    this.awaited.delete(by);
  }

  /** Fetches at once, or on a narrow line in a quiet moment. */
  later<Content>(fetch: (cut?: AbortSignal) => Promise<Content>): Promise<Content> {
    if (!this.isNarrow) return fetch();
    return new Promise((resolve, reject) => {
      this.waiting.push((cut) => fetch(cut).then(resolve, reject));
      this.lookLater();
    });
  }

  /**
   * Before somebody fetches a file that nobody waits for: a narrow line brings it to the browser's store first, and lets
   * go of it whenever the player wants something else.
   */
  store(address: string): Promise<void> {
    let stored = this.stored.get(address);
    if (stored) return stored;
    if (!this.isNarrow) return Promise.resolve();
    stored = this.bring(address);
    this.stored.set(address, stored);
    return stored;
  }

  private async bring(address: string) {
    for (let isCut = true; isCut; )
      isCut = await this.later(async (cut) => {
        // Whoever needs it then asks again, and tells.
        await fetch(address, { signal: cut, priority: "low" })
          .then((answer) => this.listen(answer).arrayBuffer())
          .catch(() => {});
        return cut?.aborted ?? false;
      });
  }

  private lookLater() {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      this.look();
    }, PAUSE);
  }

  private look() {
    const now = clock.steady();
    const waits = [...this.awaited.values()].map((since) => now - since).filter((wait) => wait < LONGEST);
    const isStuck = this.current && !this.isAlive && now - this.current.since > LONGEST;
    if (isStuck || (this.isNarrow && waits.some((wait) => wait > SHORT))) this.current?.cut.abort();
    if (isStuck) this.current = undefined;
    if (!this.isNarrow) for (const errand of this.waiting.splice(0)) this.send(errand);
    else if (!this.current && waits.length === 0) {
      const next = this.waiting.shift();
      if (next) this.send(next);
    }
    if (this.current || this.waiting.length > 0) this.lookLater();
  }

  private send(errand: Errand) {
    const sent = { cut: new AbortController(), since: clock.steady() };
    this.current = sent;
    void errand(sent.cut.signal).then(() => {
      if (this.current !== sent) return;
      this.current = undefined;
      this.look();
    });
  }
}

export const traffic = new Traffic();
