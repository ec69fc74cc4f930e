import { afterAll, beforeAll, expect, it } from "vitest";
import { type Play, play } from "./play";

let game: Play;
beforeAll(async () => {
  game = await play();
});
afterAll(() => game?.end());

it("draws its first scene with at most one megabyte over the wire", async () => {
  await game.see("nativeLoading");
  await game.page.waitForLoadState("networkidle");
  expect(game.errors).toEqual([]);
  const bytes = await game.firstBytes();
  expect(bytes).toBeGreaterThan(100_000);
  expect(bytes).toBeLessThan(1_000_000);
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
