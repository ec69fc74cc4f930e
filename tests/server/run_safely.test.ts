import { expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { runSafely } from "#server/run_safely";

it("logs an error once a day, and then says how often it has happened", () => {
  const clock = installFakeClock(0);
  const log = vi.spyOn(console, "error").mockReturnValue();
  const fail = () =>
    runSafely("Counting", () => {
      throw new Error("out of fingers");
    });
  for (let hour = 0; hour < 25; hour++) {
    fail();
    clock.advance(3_600_000);
  }
  clock.restore();
  expect(log.mock.calls.map(([description, , note]) => [description, note])).toEqual([
    ["Counting failed:", undefined],
    ["Counting failed:", "(23 more times since it was last logged)"],
  ]);
});
