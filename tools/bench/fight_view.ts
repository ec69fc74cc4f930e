import { play } from "../../tests/browser/play";
import { tellRatio } from "../ratio";

/** Median milliseconds allowed per frame: half of a core at 60 frames per second. */
const USUAL = 1000 / 60 / 2;
/** Milliseconds allowed for the longest frame, so that nobody notices a stutter. */
const LONGEST = 50;
/** Seconds in which images are still painted for the first time. */
const WARM_UP = 20;
/** Seconds of the measurement. */
const MEASURED = 15;
const GREETINGS = 3;

/** Runs in the page. Puts a crowd of 25 on the field, then records the work of each frame in milliseconds. */
function startCrowd() {
  const page = globalThis as unknown as {
    game: { step(seconds: number): void };
    ConfigLoad: { FieldStateData: { getDataById(id: number): object } };
    GameClient: { doConsoleCommand(command: string[]): void };
    works: number[];
  };
  const monsters = Array.from({ length: 24 }, (_, i) => [21001001, 21001002, 21001003, 21002001][i % 4]);
  const places = monsters.map((_, i) => 10 + (i % 12) / 2);
  const crowd = { _unit_ids: monsters, _unit_poses: places, HPPower: 500, ATKPower: 0.001 };
  for (let stage = 1; stage <= 5; stage++) {
    Object.assign(page.ConfigLoad.FieldStateData.getDataById(220101010 + stage), crowd);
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

const game = await play();
try {
  const { page } = game;
  await game.tap("agree:but");
  // The guide's greeting holds up the fight until it has been read.
  for (let i = 0; i < GREETINGS; i++) await game.tap("hall_main_view");
  await page.evaluate(startCrowd);
  await page.waitForTimeout(WARM_UP * 1000);
  await page.evaluate("works.length = 0");
  await page.waitForTimeout(MEASURED * 1000);
  const works = (await page.evaluate<number[]>("works")).sort((a, b) => a - b);
  tellRatio(
    "median frame of the hall with 25 fighters, relative to 8.3 ms",
    works[works.length >> 1] / USUAL,
    1,
  );
  tellRatio("its longest frame, relative to 50 ms", works[works.length - 1] / LONGEST, 1);
  if (process.env.SHOT) await page.screenshot({ path: process.env.SHOT });
} finally {
  await game.end();
}
