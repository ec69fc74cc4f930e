/**
 * Takes a screenshot of a prefab as a phone shows it: `npx tsx tools/shot.ts prefab/debug/kit_page kit.png`.
 * You can also name a scene, followed by prefabs to show in it. `--language zh` selects the texts.
 */
import { parseArgs } from "node:util";
import { openDevPage } from "./dev_page";

const { values, positionals: paths } = parseArgs({
  allowPositionals: true,
  options: { language: { type: "string", default: "en" } },
});
const target = paths.pop();
if (!target || paths.length === 0) {
  console.error("Name a prefab and a file: npx tsx tools/shot.ts prefab/debug/kit_page kit.png");
  process.exit(1);
}
const { address, page, end } = await openDevPage({ viewport: { width: 720, height: 1280 } });
try {
  page.on(
    "console",
    (message) => ["error", "warning"].includes(message.type()) && console.error(message.text()),
  );
  await page.goto(`${address}?show=${paths.join(",")}&language=${values.language}`);
  await page.waitForFunction(() => "shown" in globalThis, undefined, { timeout: 30_000 });
  await page.waitForTimeout(1500);
  await page.screenshot({ path: target });
} finally {
  await end();
}
