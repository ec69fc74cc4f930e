import { readdirSync, readFileSync } from "node:fs";
import type { BrowserContextOptions, Page, Route } from "playwright-core";
import { afterAll, beforeAll, expect, it } from "vitest";
import type { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import type { Graphics } from "#engine/widgets/graphics";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { findCenter, type RunningGame, startGame } from "./running_game";

let game: RunningGame;
beforeAll(async () => {
  game = await startGame();
});
afterAll(() => game?.end());

it("needs at most 0.4 MB in few files for its first scene", async () => {
  await game.waitForNode("nativeLoading");
  await game.page.waitForLoadState("networkidle");
  expect(game.errors).toEqual([]);
  const { bytes, files } = await game.measureFirstLoad();
  expect(bytes).toBeGreaterThan(100_000);
  expect(bytes).toBeLessThan(400_000);
  expect(files).toBeLessThan(25);
});

it("has no script with a name that an ad blocker would block", () => {
  const names = readdirSync("dist/assets").map((file) => file.replace(/-[\w-]{8}\..*/, ""));
  expect(names).toContain("fly_box_window");
  expect(names.filter((name) => /(^|_)ads?(_|$)/.test(name))).toEqual([]);
});

it("has no regular expression with a lookbehind, which Safari refuses before 16.4", () => {
  const scripts = readdirSync("dist/assets").filter((file) => file.endsWith(".js"));
  const hasLookbehind = (file: string) => /\(\?<[=!]/.test(readFileSync(`dist/assets/${file}`, "utf8"));
  expect(scripts.filter(hasLookbehind)).toEqual([]);
});

/** Opens a page as another user, who shares no storage with the first one. */
async function openAnother(options?: BrowserContextOptions) {
  const browser = game.page.context().browser();
  if (!browser) throw new Error("no browser");
  return browser.newPage(options);
}

it("shows an animated gloop before any script or style sheet has loaded, until the first scene is drawn", async () => {
  const page = await openAnother();
  let releaseScripts = () => {};
  const consoleOutput = new Promise<void>((resolve) => {
    releaseScripts = resolve;
  });
  await page.route("**/assets/*.{js,css}", async (route) => {
    await consoleOutput;
    await route.continue();
  });
  await page.goto(game.page.url(), { waitUntil: "commit" });
  const gloop = page.locator("#waiting");
  await gloop.waitFor();
  await page.waitForFunction(() => performance.getEntriesByName("first-paint").length > 0);
  expect(await gloop.evaluate((element) => element.getAnimations().length)).toBe(1);
  releaseScripts();
  await gloop.waitFor({ state: "detached" });
  expect(await page.evaluate(findCenter, "nativeLoading")).toBeDefined();
  await page.close();
});

it("loads the texts of the request for consent before screens and tables, for slow connections", async () => {
  const page = await openAnother();
  const requests: string[] = [];
  page.on("request", (request) => requests.push(request.url()));
  let early = 0;
  await page.route("**/ClientConfig-i18*", async (route) => {
    await page.waitForTimeout(1000);
    early = requests.filter((address) => /screens-|ClientConfig\./.test(address)).length;
    await route.continue();
  });
  await page.goto(game.page.url());
  await page.waitForRequest("**/assets/hall_screens-*");
  expect(early).toBe(0);
  await page.close();
});

const NOT_FOUND = { status: 404 };

/** Responds with the page of a new build, whose scripts have other file names. */
async function respondAsNewBuild(route: Route) {
  const response = await route.fetch();
  await route.fulfill({ response, body: (await response.text()).replace(/index-[^"]+/, "index-new.js") });
}

it.each<[notice: string, file: string, answer: object | undefined]>([
  ["The game has a new version", "**/assets/children_privacy_second-*", NOT_FOUND],
  ["No connection. The game starts as soon as it is back.", "**/assets/hall_screens-*", undefined],
  ["No connection. The game starts as soon as it is back.", "**/assets/game-*", undefined],
  ["No connection. The game starts as soon as it is back.", "**/assets/*.css", undefined],
])("reports a file that can't be loaded, and restarts: %s", async (notice, file, response) => {
  const { page } = game;
  await page.route(file, (route) => (response ? route.fulfill(response) : route.abort()));
  if (response) {
    await page.route(page.url(), respondAsNewBuild);
    await game.tap("refuse:but");
  } else {
    // Allows the second restart now, instead of after a minute.
    await page.evaluate(() => sessionStorage.removeItem("lost_scripts"));
    await page.reload();
  }
  await page.getByText(notice).waitFor();
  // The page may reload before its response arrives.
  await page.unrouteAll({ behavior: "ignoreErrors" });
  await page.waitForEvent("load");
  await game.waitForNode("refuse:but");
  expect(await page.getByText(notice).count()).toBe(0);
  game.errors.length = 0;
});

it("keeps running if an ad blocker blocks a script that a web server has added to the page", async () => {
  const { page } = game;
  await game.waitForNode("refuse:but");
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
  "tells players in their own language that their browser doesn't support the game: %s",
  async (missingPart) => {
    const page = await openAnother({ locale: "pt-BR" });
    if (missingPart === "WebGL")
      await page.addInitScript("HTMLCanvasElement.prototype.getContext = () => null");
    else
      await page.route(`**/assets/${missingPart}-*.js`, (route) =>
        route.fulfill({ contentType: "text/javascript", body: "/(?<new>/" }),
      );
    await page.goto(game.page.url());
    await page.getByText("O jogo não abre aqui").waitFor();
    expect(await page.locator("#waiting").isVisible()).toBe(false);
    await page.close();
  },
);

it("loads images on the page itself if the graphics card refuses those that workers have loaded", async () => {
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
      const message = error || getError.call(this);
      error = 0;
      return message;
    };
  });
  await page.goto(game.page.url());
  await page.waitForFunction(findCenter, "refuse:but");
  await page.waitForTimeout(1000);
  const picture = `data:image/png;base64,${(await page.screenshot()).toString("base64")}`;
  const blackShare = await page.evaluate(async (source) => {
    const picture = new Image();
    picture.src = source;
    await picture.decode();
    const canvasContext = new OffscreenCanvas(picture.width, picture.height).getContext("2d");
    canvasContext?.drawImage(picture, 0, 0);
    const pixels = new Uint32Array(
      canvasContext?.getImageData(0, 0, picture.width, picture.height).data.buffer ?? [],
    );
    return pixels.filter((pixel) => pixel === 0xff000000).length / pixels.length;
  }, picture);
  // Images that the graphics card doesn't have would be black.
  expect(blackShare).toBeLessThan(0.01);
  await page.close();
});

/** Returns the colors of the pixels on some lines of a screenshot, as "#rrggbb". */
async function readColors(page: Page, ...lines: [x: number, y: number, width: number, height: number][]) {
  const screenshot = `data:image/png;base64,${(await page.screenshot()).toString("base64")}`;
  return page.evaluate(
    async ([source, lines]) => {
      const picture = new Image();
      picture.src = source;
      await picture.decode();
      const canvas = new OffscreenCanvas(picture.width, picture.height);
      const context = canvas.getContext("2d") as OffscreenCanvasRenderingContext2D;
      context.drawImage(picture, 0, 0);
      const toHex = (value: number) => value.toString(16).padStart(2, "0");
      return lines.map((line) => {
        const { data } = context.getImageData(...line);
        return Array.from({ length: data.length / 4 }, (_, i) =>
          ["#", ...Array.from(data.slice(4 * i, 4 * i + 3), toHex)].join(""),
        );
      });
    },
    [screenshot, lines] as const,
  );
}

it("draws images and texts in their colors, where their nodes are", async () => {
  const page = await openAnother({ viewport: { width: 360, height: 640 } });
  await page.goto(game.page.url());
  await page.waitForFunction(findCenter, "refuse:but");
  await page.waitForTimeout(1000);
  const { left, bottom, width, height } = await page.evaluate(() => {
    const { scene, visibleSize } = (globalThis as unknown as { game: typeof engine }).game;
    const find = (node: Node): Node | undefined =>
      node.name === "refuse:but" ? node : node.children.map(find).find(Boolean);
    const { x, y, width, height } = (find(scene) as Node).worldBox;
    const scale = innerWidth / visibleSize.width;
    const left = Math.round(innerWidth / 2 + x * scale);
    return { left, bottom: innerHeight / 2 - y * scale, width: width * scale, height: height * scale };
  });
  // Two horizontal lines: through the middle of the button, and just above it.
  const [middle, above] = await readColors(
    page,
    [left, Math.round(bottom - 0.5 * height), width, 1],
    [left, Math.round(bottom - 1.15 * height), width, 1],
  );
  expect(middle, "a blue button with a border, and a white text with an outline").toEqual(
    expect.arrayContaining([palette.ink, palette.blue, palette.white, palette.textOutline]),
  );
  expect(new Set(above), "the panel").toEqual(new Set([palette.cream]));
  await page.close();
});

it("draws the rows of a list only within its mask, also after scrolling", async () => {
  const { page } = game;
  const { cream, red, green, blue, yellow } = palette;
  await game.waitForNode("refuse:but");
  // A list in the middle of the screen, 200 high, with rows of 100. A pixel of this page is one unit.
  await page.evaluate(
    ([background, ...colors]) => {
      const { scene } = (globalThis as unknown as { game: typeof engine }).game;
      const addNode = (parent: Node, height: number) => {
        const node = parent.addChild(new (scene.constructor as typeof Node)("test_list"));
        node.setSize(200, height);
        return node;
      };
      const cover = addNode(scene, 600);
      cover.addComponent<Graphics>("Graphics", { fillColor: background }).rect(-100, -300, 200, 600);
      const list = addNode(cover, 200);
      list.addComponent("Mask");
      const content = addNode(list, 100 * colors.length);
      for (const [index, fillColor] of colors.entries()) {
        const row = addNode(content, 100);
        row.y = content.height / 2 - 100 * index - 50;
        row.addComponent<Graphics>("Graphics", { fillColor }).rect(-100, -50, 200, 100);
      }
      list.addComponent("ScrollView", { content });
      Object.assign(globalThis, { cover });
    },
    [cream, red, green, blue, yellow],
  );
  /** Checks one color for each 50 units, from 100 above the list to 100 below it. */
  const expectRows = (...rows: string[]) => {
    const readRows = async () =>
      (await readColors(page, [360, 440, 1, 400]))[0].filter((_, i) => i % 50 === 25);
    return expect.poll(readRows, { timeout: 20_000 }).toEqual(rows);
  };
  await expectRows(cream, cream, red, red, green, green, cream, cream);
  await page.evaluate("cover.getComponentInChildren('ScrollView').scrollToOffset({ y: 150 })");
  await expectRows(cream, cream, green, blue, blue, yellow, cream, cream);
  await page.evaluate("cover.destroy()");
});

it("paints no image larger than the graphics card allows, because it would be missing", async () => {
  const page = await openAnother();
  await page.addInitScript(() => {
    const { prototype } = WebGL2RenderingContext;
    const { getParameter, texImage2D } = prototype;
    const sides: number[] = [];
    Object.assign(globalThis, { sides });
    prototype.getParameter = function (name) {
      return name === this.MAX_TEXTURE_SIZE ? 1024 : getParameter.call(this, name);
    };
    prototype.texImage2D = function (this: WebGL2RenderingContext, ...details: unknown[]) {
      const { width = 0, height = 0 } = Object(details.at(-1)) as { width?: number; height?: number };
      sides.push(width, height);
      Reflect.apply(texImage2D, this, details);
    } as typeof texImage2D;
  });
  await page.goto(game.page.url());
  await page.waitForFunction(findCenter, "refuse:but");
  await page.waitForTimeout(1000);
  expect(await page.evaluate("Math.max(...sides)")).toBe(1024);
  await page.close();
});

it("never reads texts and gray images from a canvas, because some browsers return noise", async () => {
  const page = await openAnother();
  await page.addInitScript(() => {
    const { prototype } = CanvasRenderingContext2D;
    const { getImageData } = prototype;
    // Without this, workers would paint the images.
    Object.assign(globalThis, { OffscreenCanvas: undefined, readCount: 0 });
    prototype.getImageData = function (...area: Parameters<typeof getImageData>) {
      (globalThis as unknown as { readCount: number }).readCount++;
      return getImageData.apply(this, area);
    };
  });
  await page.goto(game.page.url());
  await page.waitForFunction(findCenter, "refuse:but");
  const grayCount = await page.evaluate(() => {
    const { scene } = (globalThis as unknown as { game: typeof engine }).game;
    const sprites = scene.getComponentsInChildren("Sprite") as Sprite[];
    for (const sprite of sprites) sprite.gray = true;
    return sprites.length;
  });
  await page.waitForTimeout(1000);
  expect(grayCount).toBeGreaterThan(0);
  expect(await page.evaluate("readCount")).toBe(0);
  await page.close();
});

it("leads a new player into the hall after one consent, and a returning one without a tap", async () => {
  await game.tap("refuse:but");
  await game.waitForNode("children_privacy_second");
  await game.tap("agree:but");
  await game.tap("agree:but");
  await game.waitForNode("hall_main_view");
  await game.page.reload();
  await game.waitForNode("login_scene");
  await game.waitForNode("hall_main_view");
  expect(game.errors).toEqual([]);
});

it("restarts by itself if the server is newer than the page", async () => {
  const { page } = game;
  // Allows the restart now, although the page has just restarted.
  await page.evaluate(() => sessionStorage.removeItem("lost_scripts"));
  await page.route(page.url(), (route) =>
    route.request().isNavigationRequest() ? route.continue() : respondAsNewBuild(route),
  );
  await page.reload();
  await page.getByText("The game has a new version").waitFor();
  await page.unrouteAll({ behavior: "ignoreErrors" });
  await page.waitForEvent("load");
  await game.waitForNode("hall_main_view");
  expect(game.errors).toEqual([]);
});

it("keeps drawing while the text of an invisible label changes", async () => {
  await game.page.evaluate(async () => {
    const { scene } = (globalThis as unknown as { game: typeof engine }).game;
    const visible = scene.getComponentInChildren("Label")?.node;
    if (!visible) throw new Error("no label in the scene");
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

it("shows the same text after the graphics card has lost all its data", async () => {
  const page = await openAnother();
  await page.goto(game.page.url());
  await page.waitForFunction(findCenter, "nativeLoading");
  const loseContext = () =>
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
  // All other texts are hidden, so the same letters are drawn after each loss, at the same positions in the
  // atlas.
  await loseContext();
  await page.evaluate(() => {
    const { scene } = (globalThis as unknown as { game: typeof engine }).game;
    const text = new (scene.constructor as typeof Node)("text");
    text.setScale(0.05, 0.05);
    scene.addChild(text);
    // Large enough for more than one page of the letter atlas.
    const style = { size: 300, color: "#ffffff", weight: 700, spacing: 0 };
    text.addComponent("Label", { style, text: "Gloops have quickly found 3456789 jam buns" });
  });
  await page.waitForTimeout(700);
  const before = await page.screenshot();
  await loseContext();
  expect(before.equals(await page.screenshot())).toBe(true);
  await page.close();
});

it("has fonts for every language", async () => {
  const faces = await game.page.evaluate(async () => {
    const faces = await Promise.allSettled([...document.fonts].map((face) => face.load()));
    return faces.map(({ status }) => status);
  });
  expect(faces.length).toBeGreaterThan(10);
  expect(new Set(faces)).toEqual(new Set(["fulfilled"]));
  // Each character needs one font file, so that a request for it doesn't load others.
  const found = await game.page.evaluate(async () => {
    const fonts = ["600 20px Fredoka", "700 20px Fredoka"];
    const pieces = fonts.flatMap((font) =>
      [..."Aã开開"].map((character) => document.fonts.load(font, character)),
    );
    return (await Promise.all(pieces)).map((piece) => piece.length);
  });
  expect(found).toEqual(Array(8).fill(1));
  // Check the page's own font, too, because text fields use it.
  expect(await game.page.evaluate(() => getComputedStyle(document.body).fontFamily)).toMatch(/^Fredoka/);
});
