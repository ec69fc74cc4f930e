import { chromium } from "playwright-core";
import { requireChromium } from "../chromium.mjs";
import { reportRatio } from "../ratio";
import { startDevServer } from "../run_server";

const browser = await chromium.launch({ executablePath: requireChromium() });
const { address, stop } = await startDevServer();
try {
  const page = await browser.newPage({ viewport: { width: 180, height: 320 } });
  page.on("pageerror", (error) => console.error(String(error)));
  const empty = `${address}empty.html`;
  // Isolate the page from other origins, because only then does it get an exact clock.
  const headers = {
    "Cross-Origin-Opener-Policy": "same-origin",
    "Cross-Origin-Embedder-Policy": "require-corp",
  };
  await page.route(empty, (route) =>
    route.fulfill({ contentType: "text/html", headers, body: "<!doctype html>" }),
  );
  await page.goto(empty);
  const { moving, still } = await page.evaluate<{ moving: number; still: number }>(
    `import("/tools/bench/page/frame.ts").then(({ compareFrames }) => compareFrames())`,
  );
  reportRatio("frame of 1,500 nodes, some moving, relative to PixiJS alone", moving, 1.5);
  reportRatio("the same without changes", still, 1.1);
} finally {
  await browser.close();
  await stop();
}
