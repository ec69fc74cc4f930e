import { afterEach, beforeEach, expect, it } from "vitest";
import { fakeClock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";
import { tapped } from "#scripts/client_core/screens/tapped";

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
  tapped.onLate = (late) => {
    isLate = late;
  };
});

afterEach(() => {
  tapped.end(request);
  tapped.end(screen);
  pass(1);
});

it("tells the player when what he has tapped for takes a while", () => {
  tap();
  tapped.expect(request);
  expect([pass(0.6), pass(0.2), pass(60)]).toEqual([false, true, true]);
  tapped.end(request);
  expect(pass(0.4)).toBe(false);
});

it("goes on telling while one thing follows from the other", () => {
  tap();
  tapped.expect(request);
  pass(1);
  tapped.end(request);
  pass(0.2);
  tapped.expect(screen);
  expect([pass(0.4), pass(5)]).toEqual([true, true]);
});

it("says nothing of what is there soon, nor of what nobody has tapped for", () => {
  tap();
  tapped.expect(request);
  pass(0.5);
  tapped.end(request);
  expect([pass(0.25), pass(2)]).toEqual([false, false]);
  tapped.expect(request);
  expect(pass(2)).toBe(false);
});
