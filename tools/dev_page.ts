import { type BrowserContextOptions, chromium } from "playwright-core";
import { findChromium } from "./chromium.mjs";
import { startDevServer } from "./dev_server";
import type { SavedWorld } from "./simulation/enter";

/** Opens a page with the client as it is on disk, with its own browser and server until `end` is called. */
export async function openDevPage(window: BrowserContextOptions, past?: SavedWorld) {
  const { address, stop } = await startDevServer(past);
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage(window);
  // Code that runs in the page may be compiled, and then names its functions with this.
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
