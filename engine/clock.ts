/**
 * The only place that reads the device's clocks. Tests replace both readers, so a whole day can pass
 * between two lines of a test.
 */
export const clock = {
  /** Wall clock in milliseconds. The player can set it back. */
  now: (): number => Date.now(),
  /** Milliseconds that only ever run forward; for silence, cooldowns and time-outs. */
  steady: (): number => performance.now(),
};

/** Puts a hand-driven clock in place; returns how to move it and how to take it out again. */
export function fakeClock(start = Date.UTC(2026, 11, 23, 12)) {
  const real = { now: clock.now, steady: clock.steady };
  let passed = 0;
  let shifted = 0;
  clock.now = () => start + passed + shifted;
  clock.steady = () => passed;
  return {
    advance(milliseconds: number) {
      passed += milliseconds;
    },
    /** Sets the wall clock without time passing, as a player does in the settings. */
    shiftWall(milliseconds: number) {
      shifted += milliseconds;
    },
    restore() {
      Object.assign(clock, real);
    },
  };
}
