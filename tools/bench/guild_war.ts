import { findCenter } from "../../tests/browser/running_game";
import { openDevPage } from "../dev_page";
import { reportRatio } from "../ratio";

/** Seconds of work allowed per frame: half of a core at 60 frames per second. */
const MAX_SECONDS = 1 / 60 / 2;
/** Duration of the warm-up, in seconds, while images are still painted for the first time. */
const WARM_UP_SECONDS = 15;
const MEASURED_SECONDS = 12;
const VIEWPORT = { width: 360, height: 640 };

// Use a development server, because only that can start the war at any time.
const { address, page, end } = await openDevPage({ viewport: VIEWPORT, deviceScaleFactor: 2 });
try {
  // Allow two minutes, because the server builds the page while it loads, which takes long on a busy machine.
  page.setDefaultTimeout(120_000);
  await page.goto(address);
  const button = await page.waitForFunction(findCenter, "agree:but");
  await page.waitForTimeout(1000);
  const [x, y] = (await button.jsonValue()) as number[];
  await page.mouse.click(x * VIEWPORT.width, y * VIEWPORT.height);
  await page.waitForFunction(findCenter, "hall_main_view");
  await page.evaluate(`import("/tools/bench/page/guild_war.ts").then(({ watchWar }) => watchWar())`);
  await page.waitForTimeout(WARM_UP_SECONDS * 1000);
  const session = await page.context().newCDPSession(page);
  // Measure only this thread's processor time, so that other load on the machine doesn't count.
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  const readCounters = async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    const seconds = metrics.find(({ name }) => name === "ScriptDuration")?.value ?? 0;
    return { seconds, frames: await page.evaluate<number>("game.frameCount") };
  };
  const before = await readCounters();
  await page.waitForTimeout(MEASURED_SECONDS * 1000);
  const after = await readCounters();
  const work = (after.seconds - before.seconds) / (after.frames - before.frames);
  reportRatio("frame of the guild war with 100 marching armies, relative to 8.3 ms", work / MAX_SECONDS, 1);
  if (process.env.SHOT) await page.screenshot({ path: process.env.SHOT });
} finally {
  await end();
}
