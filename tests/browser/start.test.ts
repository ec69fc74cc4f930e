import { readdirSync } from "node:fs";
import type { BrowserContextOptions, Route } from "playwright-core";
import { afterAll, beforeAll, expect, it } from "vitest";
import type { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { type Play, placeOf, play } from "./play";

let game: Play;
beforeAll(async () => {
  game = await play();
});
afterAll(() => game?.end());

it("draws its first scene with at most 0.4 megabytes over the wire, in few files", async () => {
  await game.see("nativeLoading");
  await game.page.waitForLoadState("networkidle");
  expect(game.errors).toEqual([]);
  const { bytes, files } = await game.firstLoad();
  expect(bytes).toBeGreaterThan(100_000);
  expect(bytes).toBeLessThan(400_000);
  expect(files).toBeLessThan(25);
});

it("has no script that an ad blocker takes for an ad and keeps away", () => {
  const names = readdirSync("dist/assets").map((file) => file.replace(/-[\w-]{8}\..*/, ""));
  expect(names).toContain("fly_box_window");
  expect(names.filter((name) => /(^|_)ads?(_|$)/.test(name))).toEqual([]);
});

/** A window of somebody else. */
async function openAnother(options?: BrowserContextOptions) {
  const browser = game.page.context().browser();
  if (!browser) throw new Error("no browser");
  return browser.newPage(options);
}

it("lets a gloop hop before any script or style sheet has come, until the first scene is drawn", async () => {
  const page = await openAnother();
  let goOn = () => {};
  const line = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  await page.route("**/assets/*.{js,css}", async (route) => {
    await line;
    await route.continue();
  });
  await page.goto(game.page.url(), { waitUntil: "commit" });
  const gloop = page.locator("#waiting");
  await gloop.waitFor();
  await page.waitForFunction(() => performance.getEntriesByName("first-paint").length > 0);
  expect(await gloop.evaluate((element) => element.getAnimations().length)).toBe(1);
  goOn();
  await gloop.waitFor({ state: "detached" });
  expect(await page.evaluate(placeOf, "nativeLoading")).toBeDefined();
  await page.close();
});

it("leaves a narrow line to the texts of the first question before it asks for screens and tables", async () => {
  const page = await openAnother();
  const asked: string[] = [];
  page.on("request", (request) => asked.push(request.url()));
  let early = 0;
  await page.route("**/ClientConfig-i18*", async (route) => {
    await page.waitForTimeout(1000);
    early = asked.filter((address) => /screens-|ClientConfig\./.test(address)).length;
    await route.continue();
  });
  await page.goto(game.page.url());
  await page.waitForRequest("**/assets/hall_screens-*");
  expect(early).toBe(0);
  await page.close();
});

const GONE = { status: 404 };

/** A new build names its scripts anew. */
async function answerAsNewBuild(route: Route) {
  const response = await route.fetch();
  await route.fulfill({ response, body: (await response.text()).replace(/index-[^"]+/, "index-new.js") });
}

it.each<[notice: string, file: string, answer: object | undefined]>([
  ["The game has a new version", "**/assets/children_privacy_second-*", GONE],
  ["No connection. The game starts as soon as it is back.", "**/assets/hall_screens-*", undefined],
  ["No connection. The game starts as soon as it is back.", "**/assets/game-*", undefined],
  ["No connection. The game starts as soon as it is back.", "**/assets/*.css", undefined],
])("says so when a script can't be had, and starts again: %s", async (notice, file, answer) => {
  const { page } = game;
  await page.route(file, (route) => (answer ? route.fulfill(answer) : route.abort()));
  if (answer) {
    await page.route(page.url(), answerAsNewBuild);
    await game.tap("refuse:but");
  } else {
    // A second new start would wait for a minute.
    await page.evaluate(() => localStorage.removeItem("lost_scripts"));
    await page.reload();
  }
  await page.getByText(notice).waitFor();
  // The page may go away while its answer is on its way.
  await page.unrouteAll({ behavior: "ignoreErrors" });
  await page.waitForEvent("load");
  await game.see("refuse:but");
  expect(await page.getByText(notice).count()).toBe(0);
  game.errors.length = 0;
});

it("plays on when an ad blocker keeps away what a web server has put into the page", async () => {
  const { page } = game;
  await game.see("refuse:but");
  await page.evaluate(async () => {
    const script = document.createElement("script");
    script.src = "http://statistics.test/";
    await new Promise((resolve) => {
      script.onerror = resolve;
      document.body.append(script);
    });
  });
  expect(await page.locator("#notice").count()).toBe(0);
  game.errors.length = 0;
});

it.each(["WebGL", "start", "game"])(
  "tells the player in his language that his browser lacks what the game needs: %s",
  async (lacking) => {
    const page = await openAnother({ locale: "pt-BR" });
    if (lacking === "WebGL") await page.addInitScript("HTMLCanvasElement.prototype.getContext = () => null");
    else
      await page.route(`**/assets/${lacking}-*.js`, (route) =>
        route.fulfill({ contentType: "text/javascript", body: "/(?<new>/" }),
      );
    await page.goto(game.page.url());
    await page.getByText("O jogo não abre aqui").waitFor();
    expect(await page.locator("#waiting").isVisible()).toBe(false);
    await page.close();
  },
);

it("paints its pictures on the page where the graphics card refuses those of workers", async () => {
  const page = await openAnother();
  await page.addInitScript("globalThis.__name = (named) => named");
  await page.addInitScript(() => {
    const { prototype } = WebGL2RenderingContext;
    const { texImage2D, getError } = prototype;
    let error = 0;
    prototype.texImage2D = function (this: WebGL2RenderingContext, ...details: unknown[]) {
      if (details.at(-1) instanceof ImageBitmap) error = this.INVALID_VALUE;
      else Reflect.apply(texImage2D, this, details);
    } as typeof texImage2D;
    prototype.getError = function () {
      const told = error || getError.call(this);
      error = 0;
      return told;
    };
  });
  await page.goto(game.page.url());
  await page.waitForFunction(placeOf, "refuse:but");
  await page.waitForTimeout(1000);
  const picture = `data:image/png;base64,${(await page.screenshot()).toString("base64")}`;
  const blackShare = await page.evaluate(async (source) => {
    const image = new Image();
    image.src = source;
    await image.decode();
    const pen = new OffscreenCanvas(image.width, image.height).getContext("2d");
    pen?.drawImage(image, 0, 0);
    const pixels = new Uint32Array(pen?.getImageData(0, 0, image.width, image.height).data.buffer ?? []);
    return pixels.filter((pixel) => pixel === 0xff000000).length / pixels.length;
  }, picture);
  // What the card has not got is black.
  expect(blackShare).toBeLessThan(0.01);
  await page.close();
});

it("leads a new player into the hall with one consent, and a returning one without a tap", async () => {
  await game.tap("refuse:but");
  await game.see("children_privacy_second");
  await game.tap("agree:but");
  await game.tap("agree:but");
  await game.see("hall_main_view");
  await game.page.reload();
  await game.see("login_scene");
  await game.see("hall_main_view");
  expect(game.errors).toEqual([]);
});

it("starts again by itself when it connects to services that are newer than the page", async () => {
  const { page } = game;
  // Soon after another new start it would wait.
  await page.evaluate(() => localStorage.removeItem("lost_scripts"));
  await page.route(page.url(), (route) =>
    route.request().isNavigationRequest() ? route.continue() : answerAsNewBuild(route),
  );
  await page.reload();
  await page.getByText("The game has a new version").waitFor();
  await page.unrouteAll({ behavior: "ignoreErrors" });
  await page.waitForEvent("load");
  await game.see("hall_main_view");
  expect(game.errors).toEqual([]);
});

it("goes on drawing while something changes that has never been in sight", async () => {
  await game.page.evaluate(async () => {
    const { scene } = (globalThis as unknown as { game: typeof engine }).game;
    const visible = scene.getComponentInChildren("Label")?.node;
    if (!visible) throw new Error("no text");
    const hidden = new (visible.constructor as typeof Node)("hidden");
    hidden.opacity = 0;
    scene.addChild(hidden);
    const label = hidden.addComponent("Label") as Label;
    for (const text of ["one", "two", "six"]) {
      label.text = text;
      await new Promise((resolve) => setTimeout(resolve, 300));
    }
    hidden.destroy();
  });
  expect(game.errors).toEqual([]);
});

it("shows a text as before after the graphics card has lost everything", async () => {
  const page = await openAnother();
  await page.goto(game.page.url());
  await page.waitForFunction(placeOf, "nativeLoading");
  const lose = () =>
    page.evaluate(async () => {
      const context = document.querySelector("canvas")?.getContext("webgl2");
      const loss = context?.getExtension("WEBGL_lose_context");
      loss?.loseContext();
      await new Promise((resolve) => setTimeout(resolve, 300));
      loss?.restoreContext();
      await new Promise((resolve) => setTimeout(resolve, 700));
    });
  await page.evaluate(() => {
    const { scene } = (globalThis as unknown as { game: typeof engine }).game;
    for (const child of scene.children) child.active = false;
  });
  // Only what is written now has letters then, at the same places each time.
  await lose();
  await page.evaluate(() => {
    const { scene } = (globalThis as unknown as { game: typeof engine }).game;
    const text = new (scene.constructor as typeof Node)("text");
    text.setScale(0.05, 0.05);
    scene.addChild(text);
    // So large that they take more than one page of letters.
    const style = { size: 300, color: "#ffffff", weight: 700, spacing: 0 };
    text.addComponent("Label", { style, text: "Gloops have quickly found 3456789 jam buns" });
  });
  await page.waitForTimeout(700);
  const before = await page.screenshot();
  await lose();
  expect(before.equals(await page.screenshot())).toBe(true);
  await page.close();
});

it("has letters for every language", async () => {
  const faces = await game.page.evaluate(async () => {
    const faces = await Promise.allSettled([...document.fonts].map((face) => face.load()));
    return faces.map(({ status }) => status);
  });
  expect(faces.length).toBeGreaterThan(10);
  expect(new Set(faces)).toEqual(new Set(["fulfilled"]));
  // One file for each: whoever asks for a sign must not fetch others along with it.
  const found = await game.page.evaluate(async () => {
    const looks = ["600 20px Fredoka", "700 20px Fredoka"];
    const pieces = looks.flatMap((look) => [..."Aã开開"].map((letter) => document.fonts.load(look, letter)));
    return (await Promise.all(pieces)).map((piece) => piece.length);
  });
  expect(found).toEqual(Array(8).fill(1));
  // What the player types stands on the page, not in the picture.
  expect(await game.page.evaluate(() => getComputedStyle(document.body).fontFamily)).toMatch(/^Fredoka/);
});
