/**
 * Takes a picture of a prefab as a phone shows it: `npx tsx tools/shot.ts prefab/debug/kit_page kit.png`. In place of
 * the one path, that of a scene can stand, and after it those of prefabs in it. `--language zh` chooses the texts.
 */
import { parseArgs } from "node:util";
import { chromium } from "playwright-core";
import { findChromium } from "./chromium.mjs";
import { startDevServer } from "./dev_server";

const { values, positionals: paths } = parseArgs({
  allowPositionals: true,
  options: { language: { type: "string", default: "en" } },
});
const target = paths.pop() as string;
const { address, stop } = await startDevServer();
const browser = await chromium.launch({ executablePath: findChromium() });
try {
  const page = await browser.newPage({ viewport: { width: 720, height: 1280 } });
  // A picture drawn without a graphics card costs a whole core: fifteen a second are enough to look at.
  await page.addInitScript(
    "globalThis.requestAnimationFrame = (draw) => setTimeout(() => draw(performance.now()), 66)",
  );
  page.on("pageerror", (error) => console.error(String(error)));
  page.on(
    "console",
    (message) => ["error", "warning"].includes(message.type()) && console.error(message.text()),
  );
  await page.goto(`${address}?show=${paths.join(",")}&language=${values.language}`);
  await page.waitForFunction(() => "shown" in globalThis, undefined, { timeout: 30_000 });
  await page.waitForTimeout(1500);
  await page.screenshot({ path: target });
} finally {
  await browser.close();
  stop();
}
