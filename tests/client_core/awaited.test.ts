import { afterEach, beforeEach, expect, it } from "vitest";
import { fakeClock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";
import { awaited } from "#scripts/client_core/screens/awaited";

const clock = fakeClock();
const [request, screen] = [{}, {}];
let isLate = false;

function pass(seconds: number) {
  clock.advance(seconds * 1000);
  scheduler.step(seconds);
  return isLate;
}

function tap() {
  touches.start(1, 0, 0);
  touches.end(1, 0, 0);
}

beforeEach(() => {
  awaited.onLate = (late) => {
    isLate = late;
  };
});

afterEach(() => {
  awaited.end(request);
  awaited.end(screen);
  pass(1);
});

it("shows a waiting sign if the result of a tap takes a while", () => {
  tap();
  awaited.expect(request);
  expect([pass(0.6), pass(0.2), pass(60)]).toEqual([false, true, true]);
  awaited.end(request);
  expect(pass(0.4)).toBe(false);
});

it("keeps the sign while one request follows another", () => {
  tap();
  awaited.expect(request);
  pass(1);
  awaited.end(request);
  pass(0.2);
  awaited.expect(screen);
  expect([pass(0.4), pass(5)]).toEqual([true, true]);
});

it("shows no sign for quick results, or without a tap", () => {
  tap();
  awaited.expect(request);
  pass(0.5);
  awaited.end(request);
  expect([pass(0.25), pass(2)]).toEqual([false, false]);
  awaited.expect(request);
  expect(pass(2)).toBe(false);
});
