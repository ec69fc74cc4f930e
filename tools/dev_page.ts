import { type BrowserContextOptions, chromium } from "playwright-core";
import { requireChromium } from "./chromium.mjs";
import { startDevServer } from "./run_server";
import type { SavedWorld } from "./simulation/enter";

/**
 * Opens a page with the client's current source, in a browser and with a server of its own. `end` stops both.
 */
export async function openDevPage(window: BrowserContextOptions, savedWorld?: SavedWorld) {
  // Finish even if nobody reads the output any more, as after `| head -1`.
  for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});
  const browser = await chromium.launch({ executablePath: requireChromium() });
  const { address, stop } = await startDevServer(savedWorld);
  const page = await browser.newPage(window);
  // Define esbuild's `__name` helper, because functions that run in the page may call it.
  await page.addInitScript("globalThis.__name = (named) => named");
  // Limit the page to 15 frames per second, because rendering takes a whole core without a graphics card.
  await page.addInitScript(
    "globalThis.requestAnimationFrame = (draw) => setTimeout(() => draw(performance.now()), 66)",
  );
  page.on("pageerror", (error) => console.error(String(error.stack ?? error)));
  const end = async () => {
    await browser.close();
    await stop();
  };
  return { address, page, end };
}
