import { afterEach, beforeEach, expect, it } from "vitest";
import { arrivals } from "#engine/arrivals";
import { fakeClock } from "#engine/clock";
import { curtain } from "#engine/curtain";
import { finger } from "#engine/finger";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { Touch } from "#engine/touch";

let time: ReturnType<typeof fakeClock>;
let screen: Node;
let picture: Node;
let seen: boolean[];
/** Renders one frame. */
const draw = () => curtain.update((_node, on) => seen.push(on));

beforeEach(() => {
  time = fakeClock();
  curtain.isHung = true;
  seen = [];
  screen = game.scene.addChild(new Node("screen"));
  picture = screen.addChild(new Node("picture"));
});
afterEach(() => {
  arrivals.end(picture);
  screen.destroy();
  draw();
  curtain.isHung = false;
  time.restore();
});

it("a screen is shown once its images are ready, and its opener is notified", () => {
  arrivals.expect(picture, picture);
  curtain.lower(screen, false);
  curtain.whenShown(screen, () => seen.push(true));
  draw();
  expect([seen, curtain.isDown]).toEqual([[false], true]);
  arrivals.end(picture);
  draw();
  expect([seen, curtain.isDown]).toEqual([[false, true, true], false]);
});

it.each([
  ["for a quarter of a second", 250, undefined],
  ["for the requested time", 4000, 4000],
])("a screen waits %s at most", (_words, limit, patience) => {
  arrivals.expect(picture, picture);
  curtain.lower(screen, true, patience);
  draw();
  time.advance(limit - 10);
  draw();
  expect(curtain.coversAll).toBe(true);
  time.advance(10);
  draw();
  expect(curtain.coversAll).toBe(false);
});

it("taps on a screen are too early until it has been visible for a moment", () => {
  finger.taps(undefined, 0, 0);
  arrivals.expect(picture, picture);
  curtain.lower(screen, true, 4000);
  time.advance(3000);
  arrivals.end(picture);
  draw();
  expect(finger.isTooEarlyFor(picture, new Touch(1, 0, 0))).toBe(true);
  time.advance(500);
  expect(finger.isTooEarlyFor(picture, new Touch(1, 0, 0))).toBe(false);
});

it("a part that loads later is also shown complete, and doesn't block touches", () => {
  const another = {};
  arrivals.expect(another);
  arrivals.expect(picture, picture);
  curtain.lowerPart(screen);
  draw();
  expect([seen, curtain.isDown]).toEqual([[false], false]);
  arrivals.end(picture);
  draw();
  expect(seen).toEqual([false, true]);
  arrivals.end(another);
});

it.each<[string, () => unknown]>([
  ["off-screen", () => picture.setPosition(2000, 0)],
  [
    "clipped by a mask",
    () => Object.assign(screen, { clip: () => false, x: 0 }) && picture.setPosition(200, 0),
  ],
  ["hidden", () => (picture.active = false)],
  ["in another screen", () => game.scene.addChild(picture)],
])("no screen waits for an image that is %s", (_where, hide) => {
  hide();
  arrivals.expect(picture, picture);
  expect(arrivals.isWhole(screen)).toBe(true);
  picture.destroy();
});

it("without a renderer, no screen waits", () => {
  curtain.isHung = false;
  arrivals.expect(picture, picture);
  curtain.lower(screen, true);
  curtain.whenShown(screen, () => seen.push(true));
  expect([seen, curtain.isDown]).toEqual([[true], false]);
});

it.each([
  [
    "the next screen is complete",
    () => {
      arrivals.expect(picture, picture);
      curtain.lower(screen, false);
      draw();
      expect(curtain.coversAll).toBe(true);
      arrivals.end(picture);
    },
  ],
  ["half a second has passed without one", () => time.advance(500)],
])("the last frame can stay until %s", (_words, happens) => {
  curtain.hold(game.scene);
  time.advance(490);
  draw();
  expect(curtain.coversAll).toBe(true);
  happens();
  draw();
  expect(curtain.coversAll).toBe(false);
});
