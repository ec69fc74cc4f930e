/**
 * Plays the game by a list of steps and takes screenshots:
 * `npx tsx tools/play_steps.ts enter wait:2 shot:hall.png`.
 *
 * - `live:<day>`, only as the first step: enters as the keen player on that day of their life
 * - `world:<day>`, also only as the first step: enters as a new player in the keen player's world
 * - `enter`: from the first page to the hall, as a new guest. After `live`, without pop-ups and tutorial
 * - `tap:<node>`: taps a node by its name
 * - `open:<window>` or `open:<window>:<json>`: opens a window
 * - `language:<code>`: sets the device's language to en, zh or pt for the next `enter` or `reload`
 * - `size:<width>x<height>`: changes the size of the browser's window, for example to 360x640
 * - `wait:<seconds>`, `shot:<file>`, `reload`
 * - `run:<code>`: runs code in the page, with `core`, `bus`, `player`, `SystemInfo` and `GuideManager`
 */
import { EXPECTED_ERRORS, findCenter } from "../tests/browser/running_game";
import { requireChromium } from "./chromium.mjs";
import { openDevPage } from "./dev_page";
import { copyKeenWorld, SIGN_IN_SCRIPT } from "./simulation/enter";

/** Milliseconds after which a step says what it waits for. */
const NOTICE_MS = 5_000;
const TIMEOUT_MS = 60_000;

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
  if (message.type() === "error" && !EXPECTED_ERRORS.test(message.text())) console.error(message.text());
});

/** Waits until a node is visible, and returns its middle. */
async function waitForNode(name: string) {
  const notice = setTimeout(() => console.error(`Waiting for "${name}" ...`), NOTICE_MS);
  try {
    const found = await page.waitForFunction(findCenter, name, { timeout: TIMEOUT_MS });
    return (await found.jsonValue()) as number[];
  } catch (cause) {
    throw new Error(`"${name}" isn't on the screen. The screen's prefab has the names of its nodes.`, {
      cause,
    });
  } finally {
    clearTimeout(notice);
  }
}

async function tap(name: string) {
  await waitForNode(name);
  await page.waitForTimeout(500);
  const [x, y] = await waitForNode(name);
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
    await waitForNode("agree:but");
    if (savedMode === "live") await run("Object.assign(SystemInfo, { popWnds: 0, guideOpen: 0 })");
    await tap("agree:but");
    await waitForNode("hall_main_view");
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
  async run(code) {
    const result = await run(code);
    if (result !== undefined) console.log(result);
  },
  language: (value) =>
    page.addInitScript(
      `Object.defineProperty(navigator, "language", { value: "${value}", configurable: true })`,
    ),
  async open(argument) {
    const [name, ...param] = argument.split(":");
    const isKnown = await run(`
      const { findComponentClass } = await import("/engine/component.ts");
      const { screenScripts } = await import("/assets/scripts/client_core/modules/chunks.ts");
      await new Promise((resolve) => screenScripts.whenLoaded(resolve));
      return findComponentClass("${name}") !== undefined;`);
    if (!isKnown)
      throw new Error(`No window is called "${name}". Is its class imported in assets/scripts/screens.ts?`);
    await run(`openWindow("${name}", ${param.join(":") || "undefined"})`);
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
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
} finally {
  await end();
}
