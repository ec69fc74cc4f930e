import { chromium, type Page } from "playwright-core";
import type { game } from "#engine/game";
import type { Node } from "#engine/node";
import type { screenReveal } from "#engine/screen_reveal";
import { requireChromium } from "../../tools/chromium.mjs";
import { startServer } from "../../tools/run_server";
import { type SavedWorld, SIGN_IN_SCRIPT } from "../../tools/simulation/enter";

type Game = typeof game;
type Reveal = typeof screenReveal;

export interface RunningGame {
  page: Page;
  /** Errors that the page logged or threw, except those that the game logs at each start. */
  errors: string[];
  /** Waits until a node with this name is visible: a scene, a window or a button. */
  waitForNode(name: string): Promise<unknown>;
  /** Taps the middle of a node. */
  tap(name: string): Promise<void>;
  /** Size and number of all files that were loaded before the first scene was shown. */
  measureFirstLoad(): Promise<{ bytes: number; files: number }>;
  end(): Promise<void>;
}

/**
 * Host name of this machine as seen by a phone on the same network. Browsers don't trust such a page without
 * HTTPS, so it has no clipboard, no file cache, no cryptographic keys and no locks.
 */
export const LOCAL_HOST_NAME = "gloops.test";

const VIEWPORT = { width: 360, height: 640 };
/** Milliseconds until a new screen is completely visible. */
const OPENING_MS = 500;
/** Lines that the game logs as errors at each start, although nothing is wrong. */
export const EXPECTED_ERRORS = /^【E】\S* (I18N|LoadtaskLocalConfig|onGetSystemInfo|onLoginResult) /;

/** Runs in the page. Returns the middle of a node, as shares of the window's size. */
export function findCenter(name: string) {
  const { game, screenReveal } = globalThis as unknown as { game?: Game; screenReveal?: Reveal };
  // While a screen is hidden, nothing can be tapped.
  if (!game || screenReveal?.isHidingScreen) return undefined;
  const find = (node: Node): Node | undefined => {
    if (!node.activeInHierarchy) return undefined;
    if (node.name === name) return node;
    // Search the last child first, because it is on top.
    for (const child of [...node.children].reverse()) {
      const found = find(child);
      if (found) return found;
    }
    return undefined;
  };
  const found = find(game.scene);
  if (!found) return undefined;
  // A window ignores touches while it opens, which takes longer on slow machines.
  for (let node: Node | undefined = found; node; node = node.parent)
    if ((node as { topBlock?: number }).topBlock) return undefined;
  const box = found.worldBox;
  const { width, height } = game.visibleSize;
  return [0.5 + (box.x + box.width / 2) / width, 0.5 - (box.y + box.height / 2) / height];
}

/**
 * Starts the built client and its server on a free port, and opens the game in a phone-sized browser. With
 * `savedWorld`, the game continues that saved world.
 */
export async function startGame(path = "", savedWorld?: SavedWorld): Promise<RunningGame> {
  // Keeps the browser from returning memory to the system while the page is idle. On a virtual machine, that
  // can block a frame for 50 ms or more.
  const args = ["--js-flags=--no-memory-reducer", `--host-resolver-rules=MAP ${LOCAL_HOST_NAME} 127.0.0.1`];
  const browser = await chromium.launch({ executablePath: requireChromium(), args });
  const server = await startServer({ savedWorld, environment: { NAME: LOCAL_HOST_NAME } }).catch(
    async (error) => {
      await browser.close();
      throw error;
    },
  );
  const page = await browser.newPage({ viewport: VIEWPORT, deviceScaleFactor: 2 });
  const errors: string[] = [];
  // Under tsx, functions that run in the page call esbuild's `__name` helper, which the page doesn't have.
  await page.addInitScript("globalThis.__name = (named) => named");
  // Limits the game to 15 frames per second, because drawing without a graphics card uses a whole CPU core.
  // With `savedWorld`, it runs at full rate, because its speed is measured.
  if (!savedWorld)
    await page.addInitScript(
      "globalThis.requestAnimationFrame = (draw) => setTimeout(() => draw(performance.now()), 66)",
    );
  if (savedWorld) {
    await page.addInitScript(
      `{ const { now } = Date; Date.now = () => now() + ${savedWorld.now - Date.now()}; }`,
    );
    await page.addInitScript(SIGN_IN_SCRIPT);
  }
  page.on("pageerror", (error) => errors.push(String(error)));
  page.on("console", (message) => {
    if (message.type() === "error" && !EXPECTED_ERRORS.test(message.text())) errors.push(message.text());
  });

  await page.goto(server.address + path);
  const waitForNode = async (name: string) => {
    const found = await page.waitForFunction(findCenter, name);
    return (await found.jsonValue()) as [x: number, y: number];
  };
  const tap = async (name: string) => {
    await waitForNode(name);
    // Waits until the whole screen around the node is visible.
    await page.waitForTimeout(OPENING_MS);
    const [x, y] = await waitForNode(name);
    await page.mouse.click(x * VIEWPORT.width, y * VIEWPORT.height);
  };
  const measureLoad = () =>
    page.evaluate(() => {
      const [{ startTime }] = performance.getEntriesByName("nativeLoading");
      const loaded = [
        ...performance.getEntriesByType("navigation"),
        ...performance.getEntriesByType("resource"),
      ] as PerformanceResourceTiming[];
      const first = loaded.filter(({ responseEnd }) => responseEnd < startTime);
      return {
        bytes: first.reduce((bytes, { transferSize }) => bytes + transferSize, 0),
        files: first.length,
      };
    });
  const end = async () => {
    await browser.close();
    await server.stop();
  };
  return { page, errors, waitForNode, tap, measureFirstLoad: measureLoad, end };
}
