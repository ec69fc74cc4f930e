/**
 * Plays the game by a list of steps and takes screenshots:
 * `npx tsx tools/play_steps.ts enter wait:2 shot:hall.png`.
 *
 * - `live:<day>`, only as the first step: enters as the keen player on that day of their life
 * - `world:<day>`, also only as the first step: enters as a new player in the keen player's world
 * - `enter`: from the first page to the hall, as a new guest
 * - `tap:<node>`: taps a node by its name
 * - `open:<window>` or `open:<window>:<json>`: opens a window
 * - `size:<width>x<height>`: changes the size of the browser's window, for example to 360x640
 * - `wait:<seconds>`, `shot:<file>`, `reload`
 * - `run:<code>`: runs code in the page, with `core`, `bus`, `player`, `SystemInfo` and `GuideManager`
 */
import { findCenter } from "../tests/browser/running_game";
import { requireChromium } from "./chromium.mjs";
import { openDevPage } from "./dev_page";
import { copyKeenWorld, SIGN_IN_SCRIPT } from "./simulation/enter";

let size = { width: 720, height: 1280 };

const [, savedMode, day] = process.argv[2]?.match(/^(live|world):(\d+)$/) ?? [];
// Check this first, because the simulation takes long and leaves a folder that only the server removes.
requireChromium();
const savedWorld = savedMode ? copyKeenWorld(Number(day)) : undefined;
const { address, page, end } = await openDevPage({ viewport: size }, savedWorld);
if (savedWorld)
  await page.addInitScript(
    `{ const { now } = Date; Date.now = () => now() + ${savedWorld.now - Date.now()}; }`,
  );
if (savedMode === "live") await page.addInitScript(SIGN_IN_SCRIPT);
page.on("console", (message) => {
  if (message.type() === "error" && !message.text().includes("I18N")) console.error(message.text());
});

async function tap(name: string) {
  const find = async () =>
    (await (await page.waitForFunction(findCenter, name, { timeout: 60_000 })).jsonValue()) as number[];
  await find();
  await page.waitForTimeout(500);
  const [x, y] = await find();
  await page.mouse.click(x * size.width, y * size.height);
}

const run = (code: string) =>
  page.evaluate(
    `(async () => {
      const { bus } = await import("/assets/scripts/client_core/modules/business.ts");
      const { core } = await import("/assets/scripts/client_core/modules/core_module.ts");
      const { openWindow } = await import("/assets/scripts/global/windows/open_window.ts");
      const { SystemInfo } = await import("/assets/scripts/client_core/settings/system_info.ts");
      const { GuideManager } = await import("/assets/scripts/guide/guide_manager.ts");
      const player = bus.getModule("GameDataPlayer", false)?.getGamePlayer();
      ${code}
    })()`,
  );

const steps: Record<string, (argument: string) => Promise<unknown>> = {
  async enter() {
    await page.goto(address);
    await tap("agree:but");
    await page
      .waitForFunction(findCenter, "hall_main_view", { timeout: 60_000 })
      .catch(() => console.error("The hall did not open within 60 seconds."));
  },
  size(argument) {
    const [width, height] = argument.split("x").map(Number);
    size = { width, height };
    return page.setViewportSize(size);
  },
  reload: () => page.reload(),
  tap,
  wait: (seconds) => page.waitForTimeout(Number(seconds) * 1000),
  shot: (path) => page.screenshot({ path }),
  run: async (code) => console.log(await run(code)),
  open(argument) {
    const [name, ...param] = argument.split(":");
    return run(`openWindow(${JSON.stringify(name)}, ${param.join(":") || "undefined"})`);
  },
};

try {
  const requestedSteps = process.argv.slice(savedWorld ? 3 : 2).map((step) => step.split(":"));
  const unknown = requestedSteps.find(([name]) => !Object.hasOwn(steps, name));
  if (unknown)
    throw new Error(
      `Unknown step "${unknown.join(":")}". The first lines of tools/play_steps.ts list all steps.`,
    );
  for (const [name, ...argument] of requestedSteps) await steps[name](argument.join(":"));
} finally {
  await end();
}
