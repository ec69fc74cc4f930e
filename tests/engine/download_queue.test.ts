import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { DownloadQueue } from "#engine/download_queue";

let time: ReturnType<typeof installFakeClock>;
let queue: DownloadQueue;
/** Functions that complete the current downloads, by address. */
let pendingDownloads: Record<string, () => void>;

beforeEach(() => {
  vi.useFakeTimers();
  time = installFakeClock();
  queue = new DownloadQueue();
  pendingDownloads = {};
  vi.stubGlobal("fetch", (address: string, { signal }: RequestInit) => {
    return new Promise((resolve, reject) => {
      signal?.throwIfAborted();
      pendingDownloads[address] = () => resolve(new Response("content"));
      signal?.addEventListener("abort", () => {
        delete pendingDownloads[address];
        reject(signal.reason);
      });
    });
  });
});
afterEach(() => {
  time.restore();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Reports that a file, by default of 50 kB, took this many seconds. */
function reportDownload(seconds: number, transferSize = 50_000) {
  queue.recordSpeed({ transferSize, responseStart: 1000, responseEnd: 1000 + seconds * 1000 });
}

async function advanceTime(seconds: number) {
  for (let quarter = 0; quarter < seconds * 4; quarter++) {
    time.advance(250);
    await vi.advanceTimersByTimeAsync(250);
  }
}

const finishDownload = async (address: string) => {
  pendingDownloads[address]();
  delete pendingDownloads[address];
  await advanceTime(0.5);
};

it.each<[what: string, isNarrow: boolean, files: Parameters<typeof reportDownload>[]]>([
  ["without any data", false, []],
  ["of 64 kbit/s", true, [[6], [6], [7]]],
  ["of a busy device", false, [[6], [6], [0.1], [6], [6]]],
  ["that has become slow", true, [[0.1], [6], [6], [6]]],
  ["that has become fast", false, [[6], [6], [6], [0.1]]],
  ["with otherwise only small or cached files", false, [[6], [6], [6, 500], [6, 0]]],
])("decides whether a connection is slow: one %s", (_what, isSlow, files) => {
  for (const file of files) reportDownload(...file);
  expect(queue.isSlow).toBe(isSlow);
});

it("downloads files one by one, and interrupts a download while the player waits", async () => {
  const finishedNames: string[] = [];
  for (const name of ["music", "screen", "music"])
    void queue.prefetch(name).then(() => finishedNames.push(name));
  await advanceTime(1);
  expect(Object.keys(pendingDownloads)).toEqual(["music"]);

  // A short request doesn't interrupt the download.
  const tap = {};
  queue.beginWait(tap);
  await advanceTime(0.5);
  queue.endWait(tap);
  expect(Object.keys(pendingDownloads)).toEqual(["music"]);
  queue.beginWait(tap);
  await advanceTime(5);
  expect(pendingDownloads).toEqual({});

  queue.endWait(tap);
  await advanceTime(0.5);
  await finishDownload("screen");
  await finishDownload("music");
  expect(finishedNames).toEqual(["screen", "music", "music"]);
});

it("downloads urgent files in parallel, unless the player waits or the connection is slow", async () => {
  void queue.prefetch("music");
  for (const name of ["hit", "bonk"]) void queue.prefetch(name, true);
  await advanceTime(0.5);
  expect(Object.keys(pendingDownloads).sort()).toEqual(["bonk", "hit", "music"]);
  const tap = {};
  queue.beginWait(tap);
  await advanceTime(2);
  void queue.prefetch("late", true);
  await advanceTime(0.5);
  expect(pendingDownloads).toEqual({});
  queue.endWait(tap);
  await advanceTime(0.5);
  expect(Object.keys(pendingDownloads), "one download at a time").toHaveLength(1);

  for (let files = 0; files < 3; files++) reportDownload(6);
  void queue.prefetch("slam", true);
  await advanceTime(0.5);
  expect(Object.keys(pendingDownloads)).toHaveLength(1);
});

it("isn't blocked forever by a missing response, or by files that hang or can't be loaded", async () => {
  const finishedNames: string[] = [];
  let losses = 0;
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (address: string, options: RequestInit) =>
    address === "refused" && ++losses
      ? Promise.reject(new TypeError("Failed to fetch"))
      : fetch(address, options),
  );
  queue.beginWait({});
  for (const name of ["hangs", "refused", "music"])
    void queue.prefetch(name).then(() => finishedNames.push(name));
  await advanceTime(59);
  expect(pendingDownloads).toEqual({});
  await advanceTime(2);
  expect(Object.keys(pendingDownloads)).toEqual(["hangs"]);
  await advanceTime(61);
  expect(Object.keys(pendingDownloads)).toEqual(["music"]);
  await finishDownload("music");
  await advanceTime(10);
  expect(losses, "retries are delayed").toBeLessThan(5);
  await advanceTime(300);
  expect(finishedNames).toEqual(["music", "hangs", "refused"]);
});
