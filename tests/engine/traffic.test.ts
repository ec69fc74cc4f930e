import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { fakeClock } from "#engine/clock";
import { Traffic } from "#engine/traffic";

let time: ReturnType<typeof fakeClock>;
let traffic: Traffic;
/** Functions that complete the current downloads, by address. */
let fetched: Record<string, () => void>;

beforeEach(() => {
  vi.useFakeTimers();
  time = fakeClock();
  traffic = new Traffic();
  fetched = {};
  vi.stubGlobal("fetch", (address: string, { signal }: RequestInit) => {
    return new Promise((resolve, reject) => {
      signal?.throwIfAborted();
      fetched[address] = () => resolve(new Response("content"));
      signal?.addEventListener("abort", () => {
        delete fetched[address];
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

/** Reports a file of 50 kB that took this many seconds. */
function tell(seconds: number, transferSize = 50_000) {
  traffic.judge({ transferSize, responseStart: 1000, responseEnd: 1000 + seconds * 1000 });
}

async function pass(seconds: number) {
  for (let quarter = 0; quarter < seconds * 4; quarter++) {
    time.advance(250);
    await vi.advanceTimersByTimeAsync(250);
  }
}

const end = async (address: string) => {
  fetched[address]();
  delete fetched[address];
  await pass(0.5);
};

it.each<[what: string, isNarrow: boolean, files: Parameters<typeof tell>[]]>([
  ["without any data", false, []],
  ["of 64 kbit/s", true, [[6], [6], [7]]],
  ["behind a busy processor", false, [[6], [6], [0.1], [6], [6]]],
  ["that has become slow", true, [[0.1], [6], [6], [6]]],
  ["that has become fast", false, [[6], [6], [6], [0.1]]],
  ["with only small or cached files otherwise", false, [[6], [6], [6, 500], [6, 0]]],
])("detects a slow connection: one %s", (_what, isNarrow, files) => {
  for (const file of files) tell(...file);
  expect(traffic.isNarrow).toBe(isNarrow);
});

it("downloads files one by one, and interrupts a download while the player waits", async () => {
  const done: string[] = [];
  for (const name of ["music", "screen", "music"]) void traffic.store(name).then(() => done.push(name));
  await pass(1);
  expect(Object.keys(fetched)).toEqual(["music"]);

  // A short request doesn't interrupt the download.
  const tap = {};
  traffic.expect(tap);
  await pass(0.5);
  traffic.end(tap);
  expect(Object.keys(fetched)).toEqual(["music"]);
  traffic.expect(tap);
  await pass(5);
  expect(fetched).toEqual({});

  traffic.end(tap);
  await pass(0.5);
  await end("screen");
  await end("music");
  expect(done).toEqual(["screen", "music", "music"]);
});

it("downloads urgent files in parallel, unless the player waits or the connection is slow", async () => {
  void traffic.store("music");
  for (const name of ["hit", "bonk"]) void traffic.store(name, true);
  await pass(0.5);
  expect(Object.keys(fetched).sort()).toEqual(["bonk", "hit", "music"]);
  const tap = {};
  traffic.expect(tap);
  await pass(2);
  void traffic.store("late", true);
  await pass(0.5);
  expect(fetched).toEqual({});
  traffic.end(tap);
  await pass(0.5);
  expect(Object.keys(fetched), "one download at a time").toHaveLength(1);

  for (let files = 0; files < 3; files++) tell(6);
  void traffic.store("slam", true);
  await pass(0.5);
  expect(Object.keys(fetched)).toHaveLength(1);
});

it("isn't blocked forever by a missing response, or by files that hang or can't be loaded", async () => {
  const done: string[] = [];
  let losses = 0;
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (address: string, options: RequestInit) =>
    address === "refused" && ++losses
      ? Promise.reject(new TypeError("Failed to fetch"))
      : fetch(address, options),
  );
  traffic.expect({});
  for (const name of ["hangs", "refused", "music"]) void traffic.store(name).then(() => done.push(name));
  await pass(59);
  expect(fetched).toEqual({});
  await pass(2);
  expect(Object.keys(fetched)).toEqual(["hangs"]);
  await pass(61);
  expect(Object.keys(fetched)).toEqual(["music"]);
  await end("music");
  await pass(10);
  expect(losses, "retries are delayed").toBeLessThan(5);
  await pass(300);
  expect(done).toEqual(["music", "hangs", "refused"]);
});
