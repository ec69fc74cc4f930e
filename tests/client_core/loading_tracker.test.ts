/*
 * Checks when the loading indicator appears and disappears, using a fake clock. A tap followed by
 * `begin` starts the wait, and `onLateChange` reports the result, which the tests read through
 * `advanceTime`. The tracker is shared, so each test ends both tasks and lets a second pass.
 */
import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";
import { loadingTracker } from "#scripts/client_core/screens/loading_tracker";

const clock = installFakeClock();
const request = {};
const screen = {};
let isLate = false;

/**
 * Moves the clock, in milliseconds, and the scheduler, in seconds, by the same time, then returns
 * the last reported state.
 */
function advanceTime(seconds: number) {
  clock.advance(seconds * 1000);
  scheduler.step(seconds);
  return isLate;
}

function tap() {
  touches.start(1, 0, 0);
  touches.end(1, 0, 0);
}

beforeEach(() => {
  loadingTracker.onLateChange = (late) => {
    isLate = late;
  };
});

afterEach(() => {
  loadingTracker.end(request);
  loadingTracker.end(screen);
  advanceTime(1);
});

it("shows a loading indicator if the result of a tap takes a while", () => {
  tap();
  loadingTracker.begin(request);
  expect(advanceTime(0.6)).toBe(false);
  expect(advanceTime(0.2)).toBe(true);
  expect(advanceTime(60)).toBe(true);
  loadingTracker.end(request);
  expect(advanceTime(0.4)).toBe(false);
});

it("keeps the indicator while one request follows another", () => {
  tap();
  loadingTracker.begin(request);
  advanceTime(1);
  loadingTracker.end(request);
  // Shorter than the hiding delay, so the next task takes over without a flicker.
  advanceTime(0.2);
  loadingTracker.begin(screen);
  expect(advanceTime(0.4)).toBe(true);
  expect(advanceTime(5)).toBe(true);
});

it("shows no indicator for quick results, or without a tap", () => {
  tap();
  loadingTracker.begin(request);
  advanceTime(0.5);
  loadingTracker.end(request);
  expect(advanceTime(0.25)).toBe(false);
  expect(advanceTime(2)).toBe(false);
  // Begins 2.75 seconds after the tap, too late to count as its result.
  loadingTracker.begin(request);
  expect(advanceTime(2)).toBe(false);
});
