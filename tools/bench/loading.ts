import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { gunzipSync } from "node:zlib";
import { findCenter, type RunningGame, startGame } from "../../tests/browser/running_game";
import { reportRatio } from "../ratio";
import { copySavedWorld } from "../simulation/enter";
import { closeWindows, measureLoading, recordFrames } from "./page/loading";

/**
 * Saved game of a keen player on day 21, so that runs stay comparable when the tables change. To create this
 * player again:
 * `npx tsx tools/simulate.ts keen 21`, `cp .cache/lives/keen/day21/* tools/bench/day21`, `gzip -9f
 * tools/bench/day21/players.db`.
 */
const SAVED_GAME = join(import.meta.dirname, "day21");
/** Factor by which the simulated device is slower than this machine. */
const CPU_SLOWDOWN = 4;
/** Milliseconds after which a screen has certainly loaded everything that it shows first. */
const MAX_LOADING_MS = 4000;
/** Seconds allowed until a screen is complete. */
const MAX_SECONDS = 1;

/** The node to tap and the screen that it opens, by the screen's name in the output. */
const screens = {
  shop: ["toggle_pub", "shop_view"],
  Home: ["toggle_partner", "territory_mine_view"],
  guild: ["toggle_homeland", "guild_main_view"],
  "event page": ["ten_thousand_draw_entrance", "ten_thousand_draw_window"],
};

/** Milliseconds after which to tap again, because the last tap must have hit something else. */
const TIMEOUT_MS = 15_000;

let incompleteFrames = 0;
const times: number[] = [];

async function measureScreen({ page }: RunningGame, name: string, screen: string) {
  await page.waitForTimeout(MAX_LOADING_MS);
  const { frames, lateImageKeys, seconds } = await page.evaluate(measureLoading, screen);
  console.log(
    `  ${name}: complete after ${seconds.toFixed(2)} s, ${frames} frames with missing images: ${lateImageKeys.join(", ") || "-"}`,
  );
  incompleteFrames += frames;
  return seconds;
}

/**
 * Taps until the screen opens. Greetings cover the hall one by one, and the tutorial's text may take a tap.
 */
async function openScreen({ page, tap }: RunningGame, button: string, screen: string) {
  for (let isOpen = false; !isOpen; ) {
    while (await page.evaluate(closeWindows)) await page.waitForTimeout(1000);
    await tap(button);
    isOpen = await page.waitForFunction(findCenter, screen, { timeout: TIMEOUT_MS }).then(
      () => true,
      () => false,
    );
  }
}

const savedWorld = copySavedWorld(SAVED_GAME);
writeFileSync(
  join(savedWorld.dataFolder, "players.db"),
  gunzipSync(readFileSync(join(SAVED_GAME, "players.db.gz"))),
);
const game = await startGame("", savedWorld);
try {
  const { page, waitForNode, tap } = game;
  page.setDefaultTimeout(120_000);
  await tap("agree:but");
  await waitForNode("hall_main_view");
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: CPU_SLOWDOWN });
  await page.reload();
  await page.waitForFunction("globalThis.game");
  await page.evaluate(recordFrames);
  await waitForNode("hall_main_view");
  await measureScreen(game, "hall", "hall_main_view");
  for (const [name, [button, screen]] of Object.entries(screens)) {
    await openScreen(game, button, screen);
    times.push(await measureScreen(game, name, screen));
    if (await page.evaluate(findCenter, screen)) await tap(button);
  }
  reportRatio("frames with missing images in an advanced player's screens", incompleteFrames, 0);
  reportRatio("seconds from the tap until the slowest screen was complete", Math.max(...times), MAX_SECONDS);
} finally {
  await game.end();
}
