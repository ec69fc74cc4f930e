import { clock } from "./clock";

/** The connection counts as alive for this many milliseconds after the last received data. */
const ALIVE_MS = 3000;
/** Milliseconds between two checks of the queue. */
const POLL_MS = 250;
/**
 * After this many milliseconds, a waiting player or a download that receives no data no longer blocks other
 * downloads.
 */
const MAX_WAIT_MS = 60_000;
/**
 * When the player has been waiting for this many milliseconds, background downloads are aborted and restarted
 * later. Short requests finish before that.
 */
const YIELD_AFTER_MS = 1000;
/** Files that download more slowly than this, in bytes per second, count as slow. */
const SLOW_BYTES_PER_SECOND = 80_000;
/**
 * Number of slow files in a row after which the connection counts as slow. A single one may have waited for
 * the processor.
 */
const MIN_SLOW_FILES = 3;
/** Minimum size, in bytes, of a file that is used to measure the connection's speed. */
const MIN_MEASURED_BYTES = 20_000;
/** Milliseconds until a failed download is retried, doubled with each failure. */
const RETRY_DELAY_MS = 1000;
const MAX_ATTEMPTS = 5;

/** A running download that the player isn't waiting for. */
interface Download {
  controller: AbortController;
  /** Time at which the download started or last received data. */
  lastDataAt: number;
  isYielding: boolean;
}

/**
 * Schedules downloads, so that files that the player is waiting for come first. All others are background
 * downloads. They run one at a time, except for urgent ones on a fast connection, and are aborted if the
 * player has to wait, because even a fast connection can become slow at any moment.
 */
export class DownloadQueue {
  private slowFiles = 0;
  /** Start times of the player's current waits, by the object passed to `beginWait`. */
  private readonly waitStarts = new Map<object, number>();
  /** Queued downloads. Calling an entry starts it. */
  private readonly queuedStarts: ((download: Download) => void)[] = [];
  /** Running background downloads: at most one from the queue, and the urgent ones. */
  private readonly running = new Set<Download>();
  /** Files that are being downloaded to the browser's cache or are already there, by address. */
  private readonly downloadsByAddress = new Map<string, Promise<void>>();
  private lastDataAt = Number.NEGATIVE_INFINITY;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** Whether any data has arrived recently. */
  get isReceiving() {
    return clock.steady() - this.lastDataAt < ALIVE_MS;
  }

  /** Starts measuring the connection's speed with each downloaded file, including earlier ones. */
  observeSpeed() {
    new PerformanceObserver((list) => {
      for (const file of list.getEntries()) this.recordSpeed(file as PerformanceResourceTiming);
    }).observe({ type: "resource", buffered: true });
  }

  /**
   * Updates the connection's speed with a downloaded file. Files from the browser's cache have no transfer
   * size and don't count.
   */
  recordSpeed({
    transferSize,
    responseStart,
    responseEnd,
  }: Pick<PerformanceResourceTiming, "transferSize" | "responseStart" | "responseEnd">) {
    if (!(transferSize >= MIN_MEASURED_BYTES)) return;
    const isSlow = transferSize / (responseEnd - responseStart) < SLOW_BYTES_PER_SECOND / 1000;
    this.slowFiles = isSlow ? this.slowFiles + 1 : 0;
  }

  get isSlow() {
    return this.slowFiles >= MIN_SLOW_FILES;
  }

  /** Whether the connection is slow and another background download would have to wait. */
  get isCongested() {
    return this.isSlow && this.queuedStarts.length > 0;
  }

  /** Returns the response with the same data, and records when the data arrives. */
  trackResponse(response: Response, download?: Download) {
    const forward = (part: Uint8Array, controller: TransformStreamDefaultController) => {
      this.lastDataAt = clock.steady();
      if (download) download.lastDataAt = this.lastDataAt;
      controller.enqueue(part);
    };
    return new Response(response.body?.pipeThrough(new TransformStream({ transform: forward })));
  }

  /** Registers that the player is waiting, until `endWait` is called with the same object. */
  beginWait(by: object) {
    this.waitStarts.set(by, clock.steady());
  }

  endWait(by: object) {
    this.waitStarts.delete(by);
  }

  /**
   * Downloads a file to the browser's cache before it is needed. Also resolves if that fails: the code that
   * needs the file then requests it again, and reports the error. On a fast connection, urgent files such as
   * sounds don't queue.
   */
  prefetch(address: string, isUrgent = false): Promise<void> {
    let loading = this.downloadsByAddress.get(address);
    if (!loading) {
      loading = this.download(address, isUrgent && !this.isSlow);
      this.downloadsByAddress.set(address, loading);
    }
    return loading;
  }

  private async download(address: string, isUrgent: boolean) {
    for (let failures = 0; failures < MAX_ATTEMPTS; ) {
      const download = isUrgent ? this.startDownload() : await this.waitForTurn();
      isUrgent = false;
      const isLoaded = await fetch(address, { signal: download.controller.signal, priority: "low" })
        .then((response) => this.trackResponse(response, download).arrayBuffer())
        .then(Boolean, () => false);
      this.running.delete(download);
      this.update();
      if (isLoaded) return;
      if (!download.isYielding)
        await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS * 2 ** failures++));
    }
  }

  private waitForTurn() {
    return new Promise<Download>((begin) => {
      this.queuedStarts.push(begin);
      this.update();
    });
  }

  private startDownload() {
    const download: Download = {
      controller: new AbortController(),
      lastDataAt: clock.steady(),
      isYielding: false,
    };
    this.running.add(download);
    this.update();
    return download;
  }

  private update() {
    const now = clock.steady();
    const waits = [...this.waitStarts.values()]
      .map((since) => now - since)
      .filter((wait) => wait < MAX_WAIT_MS);
    for (const download of this.running) {
      download.isYielding ||= waits.some((wait) => wait > YIELD_AFTER_MS);
      if (download.isYielding || now - download.lastDataAt > MAX_WAIT_MS) download.controller.abort();
    }
    if (this.running.size === 0 && waits.length === 0) {
      const next = this.queuedStarts.shift();
      next?.(this.startDownload());
    }
    if (this.running.size > 0 || this.queuedStarts.length > 0)
      this.timer ??= setTimeout(() => {
        this.timer = undefined;
        this.update();
      }, POLL_MS);
  }
}

export const downloadQueue = new DownloadQueue();
