/*
 * Checks when `PageReloader` asks for a reload, and whether it gives "line" or "version" as the
 * reason. The stubs play the server and the tab: `page` is what a request returns, `resources`
 * belongs to the loaded page, and a map replaces the session storage. A second `PageReloader` in
 * the same test acts as the page after a reload, because it shares the tab's storage but has no
 * memory of its own. Time passes only through the fake clock.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { PageReloader } from "#phone_app/page_reloader";

const time = installFakeClock();
const reloadPage = vi.fn();
/**
 * What the server returns for a request. While it is undefined, requests fail as they do without a
 * connection.
 */
let page: string | undefined;
/** Version of the tables and images that the page was loaded with. */
let resources = "";
/** Whether script files can't be loaded. */
let areScriptsUnavailable = false;

beforeAll(() => {
  vi.stubGlobal("location", { href: "http://game/" });
  // The loaded page always claims the script index-1a.js, so index-2b.js in `page` means that the
  // server has another build.
  const getVersion = (selector: string) => (selector === "html" ? resources : "index-1a.js");
  vi.stubGlobal("document", {
    querySelector: (selector: string) => ({ getAttribute: () => getVersion(selector) }),
  });
  vi.stubGlobal("fetch", async (address: string) => {
    if (page === undefined || (areScriptsUnavailable && address.endsWith(".js")))
      throw new TypeError("no line");
    // Turns a name such as index-1a.js into the script tag of a built page. "Welcome!" has no
    // match and stays as it is, like a page that isn't the game's.
    return new Response(page.replace(/index.*/, '<script type="module" crossorigin src="$&"></script>'));
  });
});
beforeEach(() => {
  reloadPage.mockClear();
  openTab();
});
afterAll(() => {
  time.restore();
  vi.unstubAllGlobals();
});

const HOUR_MS = 3_600_000;

/** Opens a new tab, whose storage is empty. */
function openTab() {
  // The map lives until the next `openTab`, so it outlasts every `PageReloader` that a test
  // creates in between.
  const tab = new Map<string, string>();
  vi.stubGlobal("sessionStorage", {
    getItem: (key: string) => tab.get(key) ?? null,
    setItem: (key: string, text: string) => tab.set(key, text),
  });
}

// One failure is enough if the server has another build. With the same build, the same script must
// fail three times within a short time, so "a", "b" and "c" with one failure each cause nothing.
it.each<[what: string, page: string | undefined, failures: string[], pause: number, expected: string[][]]>([
  ["one that the browser no longer requests", "index-1a.js", ["a", "a", "a"], 1000, [["line"]]],
  ["those of an old build", "index-2b.js", ["a"], 0, [["version"]]],
  ["not for a single failure", "index-1a.js", ["a", "b", "c"], 1000, []],
  // Some browsers' errors don't name the script, so errors that are hours apart may have different causes.
  ["not for failures that are hours apart", "index-1a.js", ["a", "a", "a"], HOUR_MS, []],
  ["not while the connection is lost", undefined, ["a", "a", "a"], 1000, []],
  ["not behind a hotel's login page", "Welcome!", ["a", "a", "a"], 1000, []],
])(
  "reloads the page for scripts that couldn't be loaded: %s",
  async (_what, response, failures, pause, expected) => {
    page = response;
    const reloader = new PageReloader(reloadPage);
    for (const failure of failures) {
      await reloader.onScriptFailed(failure);
      time.advance(pause);
    }
    expect(reloadPage.mock.calls).toEqual(expected);
  },
);

it("reloads a page whose tables differ from the server's, even if its scripts are the same", async () => {
  page = "index-1a.js";
  // The loop assigns the shared variable itself, so its last value is also what the following
  // tests run with.
  for (resources of ["0f", ""]) await new PageReloader(reloadPage).onConnected();
  expect(reloadPage.mock.calls).toEqual([["version"]]);
});

it("waits longer before each reload if a script still doesn't load", async () => {
  page = "index-1a.js";
  const starts: number[] = [];
  let reloader = new PageReloader(reloadPage);
  // `minute` only keeps count beside the fake clock: 0.25 minutes here are the 15,000 ms that the
  // clock advances at the end of each round.
  for (let minute = 0; minute < 35; minute += 0.25) {
    reloadPage.mockClear();
    // Three failures per round are enough for a reload, so only the required wait can hold it
    // back.
    for (let tries = 0; tries < 3; tries++) await reloader.onScriptFailed("a");
    if (reloadPage.mock.calls.length > 0) {
      starts.push(minute);
      reloader = new PageReloader(reloadPage);
    }
    time.advance(15_000);
  }
  // The gaps are 1, 2, 4, 8 and 16 minutes, so each wait is twice as long as the one before. The
  // next reload would be due at minute 63, after the loop ends.
  expect(starts).toEqual([0, 1, 3, 7, 15, 31]);
});

it("reloads the page for each script that fails although it is available, whatever was lost before", async () => {
  page = "index-1a.js";
  const starts: string[] = [];
  for (const script of ["game", "hall", "screens", "shop"]) {
    const reloader = new PageReloader(() =>
      starts.push(`${script}, ${areScriptsUnavailable ? "cut" : "there"}`),
    );
    // Each script fails four times while it can't be loaded, then twice while it can. The clock
    // stands still, so the wait after the first reload still holds back the other scripts while
    // they are cut off, but not once they are there.
    for (const cut of [true, true, true, true, false, false]) {
      areScriptsUnavailable = cut;
      await reloader.onScriptFailed(`Failed to fetch dynamically imported module: http://game/${script}.js`);
    }
  }
  expect(starts).toEqual(["game, cut", "game, there", "hall, there", "screens, there", "shop, there"]);
});

it("checks again after a request without a response", async () => {
  page = "index-1a.js";
  // Never answers, and fails only if the signal has already been aborted. A request without a
  // signal would hang forever.
  const swallow = (_address: unknown, { signal }: RequestInit = {}) =>
    new Promise<Response>((_answer, fail) => signal?.aborted && fail(signal.reason));
  // Only the first request gets a signal that has already timed out. After that, both spies fall
  // back to what they replaced, so later checks get a response.
  vi.spyOn(AbortSignal, "timeout").mockReturnValueOnce(AbortSignal.abort());
  vi.spyOn(globalThis, "fetch").mockImplementationOnce(swallow);
  const reloader = new PageReloader(reloadPage);
  for (let tries = 0; tries < 4; tries++) {
    // Not awaited, because a check that hangs would stop the test here. `setImmediate` gives each
    // check time to finish instead.
    void reloader.onScriptFailed("a");
    await new Promise(setImmediate);
  }
  expect(reloadPage.mock.calls).toEqual([["line"]]);
});

it("reloads a page that is older than the server when it connects, but not endlessly", async () => {
  const reloader = new PageReloader(reloadPage);
  // The first three responses give no reason to reload: no connection, a foreign page and the same
  // build. The fourth does, and the fifth must not repeat it for the same build.
  for (const response of [undefined, "Welcome!", "index-1a.js", "index-2b.js", "index-2b.js"]) {
    page = response;
    await reloader.onConnected();
  }
  expect(reloadPage.mock.calls).toEqual([["version"]]);
  // Another player's tab needs the new page, too.
  openTab();
  // The reloader is still the same object, so the second reload shows that the record of reloads
  // is in the tab's storage and not in the object.
  await reloader.onConnected();
  expect(reloadPage).toHaveBeenCalledTimes(2);
});

it("lets the player see the end of a fight before it reloads an old page", async () => {
  page = "index-2b.js";
  let endFight = () => {};
  const fight = new Promise<void>((resolve) => {
    endFight = resolve;
  });
  const connected = new PageReloader(reloadPage, () => fight).onConnected();
  // Lets the version check get as far as waiting for the fight. Without this pause, the next line
  // would pass even if the reloader ignored the fight.
  await new Promise((resolve) => setTimeout(resolve));
  expect(reloadPage).not.toHaveBeenCalled();
  endFight();
  await connected;
  expect(reloadPage.mock.calls).toEqual([["version"]]);
});

it("counts the failures of each page separately", async () => {
  page = "index-1a.js";
  for (let pages = 0; pages < 4; pages++) {
    const reloader = new PageReloader(reloadPage);
    // The tab sees eight failures of the same script, but each page only two. The count must
    // therefore not be carried over to the next page.
    for (let tries = 0; tries < 2; tries++) await reloader.onScriptFailed("a");
  }
  expect(reloadPage).not.toHaveBeenCalled();
});
