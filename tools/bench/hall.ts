import { startGame } from "../../tests/browser/running_game";
import { reportRatio } from "../ratio";

/** Seconds of work allowed until the hall is open. */
const MAX_SECONDS = 1;

const game = await startGame();
try {
  const { page, waitForNode, tap } = game;
  await tap("agree:but");
  await waitForNode("hall_main_view");
  const session = await page.context().newCDPSession(page);
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  const getScriptSeconds = async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    return metrics.find(({ name }) => name === "ScriptDuration")?.value ?? 0;
  };
  const before = await getScriptSeconds();
  await page.reload();
  await waitForNode("hall_main_view");
  const seconds = (await getScriptSeconds()) - before;
  const timings = await page.evaluate(() =>
    performance
      .getEntriesByType("mark")
      .map(({ name, startTime }) => `${name} after ${Math.round(startTime)} ms`),
  );
  console.log(`  including network and waiting: ${timings.join(", ")}`);
  reportRatio("seconds of script time until the hall, with a warm cache", seconds / MAX_SECONDS, 1);
} finally {
  await game.end();
}
