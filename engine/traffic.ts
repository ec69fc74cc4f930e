import { clock } from "./clock";

/** Milliseconds. */
const ALIVE = 3000;
/** Milliseconds between two looks at who waits. */
const PAUSE = 250;
/** Milliseconds after which a wait, or a file that brings nothing, holds up nobody any more. */
const LONGEST = 60_000;
/** Milliseconds: short answers come through beside a file. For all else it is cut off, and begins again later. */
const SHORT = 1000;
/** Bytes a second: a line is narrow that brings so many files in a row more slowly. One alone may wait for the processor. */
const NARROW = 80_000;
const IN_A_ROW = 3;
/** Bytes: smaller files tell nothing. */
const TELLING = 20_000;
/** Milliseconds until a lost file is fetched again, twice as long each time, and how often. */
const REST = 1000;
const TRIES = 5;

/** A file on its way that nobody waits for. */
interface Delivery {
  cut: AbortController;
  /** When it began, or the last of it came. */
  heard: number;
  givesWay: boolean;
}

/**
 * The player's line, which carries first what he waits for. What he may need later comes one by one while he waits for
 * nothing, and is cut off for him: a line that is wide now can turn narrow at any moment.
 */
export class Traffic {
  private slowFiles = 0;
  /** Since when, by who waits. */
  private readonly awaited = new Map<object, number>();
  /** Each begins its delivery. */
  private readonly waiting: ((delivery: Delivery) => void)[] = [];
  /** One of those that have waited, or the urgent ones. */
  private readonly current = new Set<Delivery>();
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

  /** What comes from the browser's store has no size. */
  judge({
    transferSize,
    responseStart,
    responseEnd,
  }: Pick<PerformanceResourceTiming, "transferSize" | "responseStart" | "responseEnd">) {
    if (!(transferSize >= TELLING)) return;
    const isSlow = transferSize / (responseEnd - responseStart) < NARROW / 1000;
    this.slowFiles = isSlow ? this.slowFiles + 1 : 0;
  }

  get isNarrow() {
    return this.slowFiles >= IN_A_ROW;
  }

  /** What else nobody waits for would have to queue. */
  get isFull() {
    return this.isNarrow && this.waiting.length > 0;
  }

  /** Passes on what a file's answer brings, and notes when. */
  listen(answer: Response, delivery?: Delivery) {
    const note = (part: Uint8Array, passOn: TransformStreamDefaultController) => {
      this.heard = clock.steady();
      if (delivery) delivery.heard = this.heard;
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

  /**
   * Brings a file that nobody waits for to the browser's store, before somebody uses it. Ends also when it can't be had:
   * whoever uses it then asks for it himself, and tells. On a good line, urgent ones such as sounds don't queue.
   */
  store(address: string, isUrgent = false): Promise<void> {
    let stored = this.stored.get(address);
    if (!stored) {
      stored = this.bring(address, isUrgent && !this.isNarrow);
      this.stored.set(address, stored);
    }
    return stored;
  }

  private async bring(address: string, isUrgent: boolean) {
    for (let losses = 0; losses < TRIES; ) {
      const delivery = isUrgent ? this.begin() : await this.queue();
      isUrgent = false;
      const isThere = await fetch(address, { signal: delivery.cut.signal, priority: "low" })
        .then((answer) => this.listen(answer, delivery).arrayBuffer())
        .then(Boolean, () => false);
      this.current.delete(delivery);
      this.look();
      if (isThere) return;
      if (!delivery.givesWay) await new Promise((resolve) => setTimeout(resolve, REST * 2 ** losses++));
    }
  }

  private queue() {
    return new Promise<Delivery>((begin) => {
      this.waiting.push(begin);
      this.look();
    });
  }

  private begin() {
    const delivery: Delivery = { cut: new AbortController(), heard: clock.steady(), givesWay: false };
    this.current.add(delivery);
    this.look();
    return delivery;
  }

  private look() {
    const now = clock.steady();
    const waits = [...this.awaited.values()].map((since) => now - since).filter((wait) => wait < LONGEST);
    for (const delivery of this.current) {
      delivery.givesWay ||= waits.some((wait) => wait > SHORT);
      if (delivery.givesWay || now - delivery.heard > LONGEST) delivery.cut.abort();
    }
    if (this.current.size === 0 && waits.length === 0) {
      const next = this.waiting.shift();
      next?.(this.begin());
    }
    if (this.current.size > 0 || this.waiting.length > 0)
      this.timer ??= setTimeout(() => {
        this.timer = undefined;
        this.look();
      }, PAUSE);
  }
}

export const traffic = new Traffic();
