import { afterAll, beforeAll, expect, it } from "vitest";
import { type Play, play } from "./play";

let game: Play;
beforeAll(async () => {
  game = await play();
});
afterAll(() => game?.end());

it("draws its first scene with at most one megabyte over the wire", async () => {
  await game.page.waitForFunction(() => "game" in globalThis);
  await game.page.waitForLoadState("networkidle");
  expect(game.errors).toEqual([]);
  expect(game.received()).toBeGreaterThan(100_000);
  expect(game.received()).toBeLessThan(1_000_000);
});

it("has letters for every language", async () => {
  const faces = await game.page.evaluate(async () => {
    const faces = await Promise.allSettled([...document.fonts].map((face) => face.load()));
    return faces.map(({ status }) => status);
  });
  expect(faces.length).toBeGreaterThan(10);
  expect(new Set(faces)).toEqual(new Set(["fulfilled"]));
});
