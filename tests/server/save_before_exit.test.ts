import { expect, it, onTestFinished, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { saveBeforeExit } from "#server/save_before_exit";

it.each([
  { failures: 0, messages: 0, exitCode: undefined },
  { failures: 3, messages: 1, exitCode: undefined },
  { failures: Number.POSITIVE_INFINITY, messages: 2, exitCode: 1 },
])(
  "retries for a minute if the players can't be saved: $failures times",
  ({ failures, messages, exitCode }) => {
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    const time = installFakeClock();
    const previousCode = process.exitCode;
    onTestFinished(() => {
      time.restore();
      log.mockRestore();
      process.exitCode = previousCode;
    });
    const save = vi.fn(() => save.mock.calls.length > failures);
    saveBeforeExit(save, time.advance);
    expect(log).toHaveBeenCalledTimes(messages);
    expect(process.exitCode).toEqual(exitCode);
    expect(save).toHaveBeenCalledTimes(Math.min(failures, 30) + 1);
  },
);
