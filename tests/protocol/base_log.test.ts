import { afterEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { BaseLog } from "#scripts/protocol/base_log";

afterEach(() => {
  vi.restoreAllMocks();
  BaseLog.logger = undefined;
  BaseLog.enableLog(true);
});

it.each([
  ["hh:mm:ss:S", "09:05:03:042"],
  ["yyyy-MM-dd", "2026-02-07"],
  ["yy M d h m s q", "26 002 007 009 005 003 001"],
  ["hh hh", "09 hh"],
])("formats %s as %s", (format, text) => {
  expect(BaseLog.dateFtt(format, new Date(2026, 1, 7, 9, 5, 3, 42))).toBe(text);
});

it("writes to the console or to the logger that is set, and nothing when it is disabled", () => {
  const console = vi.spyOn(globalThis.console, "error").mockImplementation(() => {});
  vi.spyOn(clock, "now").mockReturnValue(new Date(2026, 0, 1, 23, 59, 59, 999).getTime());
  BaseLog.e("x", 1);
  expect(console).toHaveBeenCalledExactlyOnceWith("【23:59:59:999】", "[BaseLog]", "x", 1);

  const delegate = { d: vi.fn(), i: vi.fn(), w: vi.fn(), e: vi.fn() };
  BaseLog.logger = delegate;
  BaseLog.e("x", 1);
  BaseLog.enableLog(false);
  BaseLog.e("y");
  expect(delegate.e).toHaveBeenCalledExactlyOnceWith("[BaseLog]", "x", 1);
  expect(console).toHaveBeenCalledTimes(1);
});
