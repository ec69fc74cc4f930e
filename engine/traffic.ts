import { clock } from "./clock";

/** Milliseconds since the last received data after which the connection no longer counts as alive. */
const ALIVE = 3000;
/** Milliseconds between two checks of the queue. */
const PAUSE = 250;
/** Milliseconds after which neither a wait nor a download without any data holds up others any longer. */
const LONGEST = 60_000;
/**
 * When the player waits longer than this many milliseconds, background downloads are aborted and restarted
 * later. Short requests get through beside them.
 */
const SHORT = 1000;
/**
 * Bytes per second. The connection counts as slow after `IN_A_ROW` slower files, because a single one may
 * have waited for the processor.
 */
const NARROW = 80_000;
const IN_A_ROW = 3;
/** Minimum size, in bytes, of a file that says something about the connection's speed. */
const TELLING = 20_000;
/** Milliseconds until a failed download is retried, doubled with each failure. */
const REST = 1000;
/** Maximum number of attempts for a download. */
const TRIES = 5;

/** A running download that the player isn't waiting for. */
interface Delivery {
  cut: AbortController;
  /** When it began or last received data. */
  heard: number;
  givesWay: boolean;
}

/**
 * Schedules downloads, so that what the player waits for comes first. Files that may be needed later are
 * downloaded one at a time while the player waits for nothing, and are aborted as soon as that changes: a
 * fast connection can become slow at any moment.
 */
export class Traffic {
  private slowFiles = 0;
  /** Since when the player has been waiting, by the object passed to `expect`. */
  private readonly awaited = new Map<object, number>();
  /** Queued downloads. Calling an entry starts it. */
  private readonly waiting: ((delivery: Delivery) => void)[] = [];
  /** Running background downloads: at most one from the queue, and the urgent ones. */
  private readonly current = new Set<Delivery>();
  /** By address: files that are being downloaded to the browser's cache, or are already there. */
  private readonly stored = new Map<string, Promise<void>>();
  private heard = Number.NEGATIVE_INFINITY;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** Whether any data has arrived recently. */
  get isAlive() {
    return clock.steady() - this.heard < ALIVE;
  }

  /** Starts to judge the connection's speed by each downloaded file, including earlier ones. */
  watch() {
    new PerformanceObserver((list) => {
      for (const file of list.getEntries()) this.judge(file as PerformanceResourceTiming);
    }).observe({ type: "resource", buffered: true });
  }

  /** Files from the browser's cache have no transfer size and don't count. */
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

  /** Whether another background download would have to wait, on a slow connection. */
  get isFull() {
    return this.isNarrow && this.waiting.length > 0;
  }

  /** Passes on the data of a response, and notes when it arrives. */
  listen(answer: Response, delivery?: Delivery) {
    const note = (part: Uint8Array, passOn: TransformStreamDefaultController) => {
      this.heard = clock.steady();
      if (delivery) delivery.heard = this.heard;
      passOn.enqueue(part);
    };
    return new Response(answer.body?.pipeThrough(new TransformStream({ transform: note })));
  }

  /** Notes that the player is waiting, until `end` is called with the same object. */
  expect(by: object) {
    this.awaited.set(by, clock.steady());
  }

  end(by: object) {
    this.awaited.delete(by);
  }

  /**
   * Downloads a file to the browser's cache before it is needed. Also resolves if that fails: the code that
   * needs the file then requests it again, and reports the error. On a fast connection, urgent files such as
   * sounds don't queue.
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
