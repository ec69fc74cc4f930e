import { type BrowserContextOptions, chromium } from "playwright-core";
import { findChromium } from "./chromium.mjs";
import { startDevServer } from "./dev_server";
import type { Past } from "./lives/enter";

/** A page to look at the client as it stands on the disk, with a browser and services of its own until `end`. */
export async function openDevPage(window: BrowserContextOptions, past?: Past) {
  const { address, stop } = await startDevServer(past);
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage(window);
  // Code that runs in the page may come compiled, and names its functions with this.
  await page.addInitScript("globalThis.__name = (named) => named");
  // A picture drawn without a graphics card costs a whole core: fifteen a second are enough to look at.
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
