import { type BrowserContextOptions, chromium } from "playwright-core";
import { findChromium } from "./chromium.mjs";
import { startDevServer } from "./dev_server";
import type { SavedWorld } from "./simulation/enter";

/**
 * Opens a page with the client's current source, in a browser and with a server of its own. `end` stops both.
 */
export async function openDevPage(window: BrowserContextOptions, past?: SavedWorld) {
  const { address, stop } = await startDevServer(past);
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage(window);
  // Functions that run in the page may contain calls to esbuild's `__name` helper, which the page doesn't
  // have.
  await page.addInitScript("globalThis.__name = (named) => named");
  // Without a graphics card, rendering takes a whole core. Fifteen frames per second are enough here.
  await page.addInitScript(
    "globalThis.requestAnimationFrame = (draw) => setTimeout(() => draw(performance.now()), 66)",
  );
  page.on("pageerror", (error) => console.error(String(error.stack ?? error)));
  const end = async () => {
    await browser.close();
    stop();
  };
  return { address, page, end };
}
