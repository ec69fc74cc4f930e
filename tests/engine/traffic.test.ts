import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { fakeClock } from "#engine/clock";
import { Traffic } from "#engine/traffic";

let time: ReturnType<typeof fakeClock>;
let traffic: Traffic;
/** What is on its way, and how each ends. */
let fetched: Record<string, () => void>;

beforeEach(() => {
  vi.useFakeTimers();
  time = fakeClock();
  traffic = new Traffic();
  fetched = {};
  vi.stubGlobal("fetch", (address: string, { signal }: RequestInit) => {
    return new Promise((resolve, reject) => {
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

/** A file of 50 kB that takes so many seconds. */
function tell(seconds: number, transferSize = 50_000, initiatorType = "fetch") {
  traffic.judge({ transferSize, initiatorType, responseStart: 1000, responseEnd: 1000 + seconds * 1000 });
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
  ["that nothing is known of", false, []],
  ["of 64 kbit/s", true, [[6], [6], [7]]],
  ["behind a busy processor", false, [[6], [6], [0.1], [6], [6]]],
  ["that has become narrow", true, [[0.1], [6], [6], [6]]],
  ["that has become wide", false, [[6], [6], [6], [0.1]]],
  [
    "that else only brought crumbs, music, and what the browser had",
    false,
    [[6], [6], [6, 500], [60, 500_000, "audio"], [6, 0]],
  ],
])("holds back what nobody waits for only on a narrow line: one %s", async (_what, isNarrow, files) => {
  for (const file of files) tell(...file);
  traffic.expect({});
  let isFetched = false;
  void traffic.later(async () => {
    isFetched = true;
  });
  await pass(1);
  expect(isFetched).toBe(!isNarrow);
});

it("brings files one by one, lets go of one that the player has to wait for, and begins it again", async () => {
  for (const seconds of [6, 6, 6]) tell(seconds);
  const done: string[] = [];
  for (const name of ["music", "screen", "music"]) void traffic.store(name).then(() => done.push(name));
  await pass(1);
  expect(Object.keys(fetched)).toEqual(["music"]);

  // A short answer comes through beside it.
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

it("is not held up for ever by an answer or a file that never comes, and sends all once the line is wide", async () => {
  for (const seconds of [6, 6, 6]) tell(seconds);
  traffic.expect({});
  const sent: string[] = [];
  const never = (name: string) => {
    void traffic.later(() => {
      sent.push(name);
      return new Promise(() => {});
    });
  };
  for (const name of ["a", "b", "c", "d"]) never(name);
  await pass(59);
  expect(sent).toEqual([]);
  await pass(3);
  expect(sent).toEqual(["a"]);
  await pass(61);
  expect(sent).toEqual(["a", "b"]);
  tell(0.1);
  await pass(1);
  expect(sent).toEqual(["a", "b", "c", "d"]);
});
