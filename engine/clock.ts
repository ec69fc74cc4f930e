/**
 * The device's clocks. The renderer, the touches and the download queue also use the browser's own
 * timestamps. Tests replace both functions, so that a whole day can pass between two lines of a test.
 */
export const clock = {
  /** Wall clock in milliseconds. The player can set it back. */
  now: (): number => Date.now(),
  /** Monotonic time in milliseconds, for durations, cooldowns and timeouts. */
  steady: (): number => performance.now(),
};

/** Replaces both clocks with a manual one. Returns functions that advance it and restore the real ones. */
export function installFakeClock(start = Date.UTC(2026, 11, 23, 12)) {
  const realClock = { now: clock.now, steady: clock.steady };
  let passedMs = 0;
  let wallClockShift = 0;
  clock.now = () => start + passedMs + wallClockShift;
  clock.steady = () => passedMs;
  return {
    advance(milliseconds: number) {
      passedMs += milliseconds;
    },
    /** Changes the wall clock without time passing, as a player can in the device's settings. */
    shiftWallClock(milliseconds: number) {
      wallClockShift += milliseconds;
    },
    restore() {
      Object.assign(clock, realClock);
    },
  };
}
