import { startGame } from "../../tests/browser/running_game";
import { reportRatio } from "../ratio";

/** Maximum milliseconds of the median frame: half of a core at 60 frames per second. */
const MAX_MEDIAN_MS = 1000 / 60 / 2;
/** Maximum milliseconds for the longest frame. More would be a visible stutter. */
const MAX_FRAME_MS = 50;
/** Duration of the warm-up, in seconds, while images are still painted for the first time. */
const WARM_UP_SECONDS = 20;
const MEASURED_SECONDS = 15;
const GREETING_COUNT = 3;

/** Runs in the page. Puts a crowd of 25 on the field, then records the work of each frame in milliseconds. */
function startCrowd() {
  const page = globalThis as unknown as {
    game: { step(seconds: number): void };
    ConfigLoad: { FieldStateData: { getDataById(id: number): object } };
    GameClient: { doConsoleCommand(command: string[]): void };
    works: number[];
  };
  const monsters = Array.from({ length: 24 }, (_, i) => [21001001, 21001002, 21001003, 21002001][i % 4]);
  const positions = monsters.map((_, i) => 10 + (i % 12) / 2);
  const stageChanges = { _unit_ids: monsters, _unit_poses: positions, HPPower: 500, ATKPower: 0.001 };
  for (let stage = 1; stage <= 5; stage++) {
    Object.assign(page.ConfigLoad.FieldStateData.getDataById(220101010 + stage), stageChanges);
  }
  page.GameClient.doConsoleCommand(["main_fight_multiple_roles"]);
  const step = page.game.step.bind(page.game);
  page.works = [];
  page.game.step = (seconds) => {
    const start = performance.now();
    step(seconds);
    page.works.push(performance.now() - start);
  };
}

const game = await startGame();
try {
  const { page } = game;
  await game.tap("agree:but");
  // Tap away the tutorial's greetings, which hold up the fight.
  for (let i = 0; i < GREETING_COUNT; i++) await game.tap("hall_main_view");
  await page.evaluate(startCrowd);
  await page.waitForTimeout(WARM_UP_SECONDS * 1000);
  await page.evaluate("works.length = 0");
  await page.waitForTimeout(MEASURED_SECONDS * 1000);
  const works = (await page.evaluate<number[]>("works")).sort((a, b) => a - b);
  reportRatio(
    "median frame of the hall with 25 fighters, relative to 8.3 ms",
    works[works.length >> 1] / MAX_MEDIAN_MS,
    1,
  );
  reportRatio("its longest frame, relative to 50 ms", works[works.length - 1] / MAX_FRAME_MS, 1);
  if (process.env.SHOT) await page.screenshot({ path: process.env.SHOT });
} finally {
  await game.end();
}
