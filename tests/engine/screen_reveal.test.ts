import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import { screenReveal } from "#engine/screen_reveal";
import { tapGuard } from "#engine/tap_guard";
import { Touch } from "#engine/touch";

let time: ReturnType<typeof installFakeClock>;
let screen: Node;
let picture: Node;
let visibility: boolean[];
/** Renders one frame. */
const draw = () => screenReveal.update((_node, on) => visibility.push(on));

beforeEach(() => {
  time = installFakeClock();
  screenReveal.isEnabled = true;
  visibility = [];
  screen = game.scene.addChild(new Node("screen"));
  picture = screen.addChild(new Node("picture"));
});
afterEach(() => {
  pendingLoads.remove(picture);
  screen.destroy();
  draw();
  screenReveal.isEnabled = false;
  time.restore();
});

it("a screen is shown once its images are ready, and its opener is notified", () => {
  pendingLoads.add(picture, picture);
  screenReveal.hideUntilLoaded(screen, false);
  screenReveal.whenShown(screen, () => visibility.push(true));
  draw();
  expect(visibility).toEqual([false]);
  expect(screenReveal.isHidingScreen).toBe(true);
  pendingLoads.remove(picture);
  draw();
  expect(visibility).toEqual([false, true, true]);
  expect(screenReveal.isHidingScreen).toBe(false);
});

it.each([
  ["for a quarter of a second", 250, undefined],
  ["for the requested time", 4000, 4000],
])("a screen waits %s at most", (_words, limit, patience) => {
  pendingLoads.add(picture, picture);
  screenReveal.hideUntilLoaded(screen, true, patience);
  draw();
  time.advance(limit - 10);
  draw();
  expect(screenReveal.isDisplayFrozen).toBe(true);
  time.advance(10);
  draw();
  expect(screenReveal.isDisplayFrozen).toBe(false);
});

it("taps on a screen are too early until it has been visible for a moment", () => {
  tapGuard.noteTap(undefined, 0, 0);
  pendingLoads.add(picture, picture);
  screenReveal.hideUntilLoaded(screen, true, 4000);
  time.advance(3000);
  pendingLoads.remove(picture);
  draw();
  expect(tapGuard.isTooEarlyFor(picture, new Touch(1, 0, 0))).toBe(true);
  time.advance(500);
  expect(tapGuard.isTooEarlyFor(picture, new Touch(1, 0, 0))).toBe(false);
});

it("a part that loads later is also shown complete, and doesn't block touches", () => {
  const otherOwner = {};
  pendingLoads.add(otherOwner);
  pendingLoads.add(picture, picture);
  screenReveal.hidePartUntilLoaded(screen);
  draw();
  expect(visibility).toEqual([false]);
  expect(screenReveal.isHidingScreen).toBe(false);
  pendingLoads.remove(picture);
  draw();
  expect(visibility).toEqual([false, true]);
  pendingLoads.remove(otherOwner);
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
  pendingLoads.add(picture, picture);
  expect(pendingLoads.isComplete(screen)).toBe(true);
  picture.destroy();
});

it("without a renderer, no screen waits", () => {
  screenReveal.isEnabled = false;
  pendingLoads.add(picture, picture);
  screenReveal.hideUntilLoaded(screen, true);
  screenReveal.whenShown(screen, () => visibility.push(true));
  expect(visibility).toEqual([true]);
  expect(screenReveal.isHidingScreen).toBe(false);
});

it.each([
  [
    "the next screen is complete",
    () => {
      pendingLoads.add(picture, picture);
      screenReveal.hideUntilLoaded(screen, false);
      draw();
      expect(screenReveal.isDisplayFrozen).toBe(true);
      pendingLoads.remove(picture);
    },
  ],
  ["half a second has passed without one", () => time.advance(500)],
])("the last frame can stay until %s", (_words, happens) => {
  screenReveal.holdUntilNextScreen(game.scene);
  time.advance(490);
  draw();
  expect(screenReveal.isDisplayFrozen).toBe(true);
  happens();
  draw();
  expect(screenReveal.isDisplayFrozen).toBe(false);
});
