import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { GF } from "#scripts/global/definitions/global_functions";
import { RestartManager } from "#scripts/hall/restart_manager";
import { type OpenGame, openGame } from "../support/open_game";

const showModal = vi.spyOn(GF, "showModal").mockReturnValue(undefined);
vi.spyOn(GALog, "ga").mockReturnValue();
let open: OpenGame;

beforeEach(async () => {
  open = await openGame();
  showModal.mockClear();
  Notifier.ignoreScope(RestartManager);
  if (RestartManager.frameRateInterval) Timer.cancelTimer(RestartManager, RestartManager.frameRateInterval);
  Object.assign(RestartManager, { showingWindow: false, inLowFrameRate: false, lowFrameRateStartTime: 0 });
});

// Discard the exceptions that the tests cause themselves.
afterEach(() => void open.takeExceptions());

/** Runs the game for this many seconds, with `rate` frames per second. */
function runFrames(seconds: number, rate: number) {
  for (let frame = 0; frame < seconds * rate; frame++) {
    open.clock.advance(1000 / rate);
    game.step(1 / rate);
  }
}

it("offers a restart after a minute with a low frame rate, counted from the last good second", () => {
  Object.assign(SystemInfo, { restartOpen: 1, restartFrameRateWindow: 1 });
  RestartManager.init();
  runFrames(40, 4);
  runFrames(1, 6);
  runFrames(59, 4);
  expect(showModal).not.toHaveBeenCalled();
  // In the background there are no frames at all, which is normal.
  open.clock.advance(600_000);
  Notifier.trigger(FrameEvent.FRAME_ON_SHOW, {});
  runFrames(50, 4);
  expect(showModal).not.toHaveBeenCalled();
  runFrames(15, 4);
  expect(showModal).toHaveBeenCalledOnce();

  const restart = vi.spyOn(core.Device, "restartMiniProgram").mockReturnValue();
  const [{ title, success }] = showModal.mock.calls[0] as [
    { title: string; success(response: object): void },
  ];
  success({ cancel: true });
  expect(title).toBe("提示");
  expect(restart).toHaveBeenCalledTimes(0);
  success({ confirm: true });
  runFrames(120, 4);
  expect(restart).toHaveBeenCalledTimes(1);
  expect(showModal).toHaveBeenCalledTimes(1);
});

it.each([
  ["never", 0, true, { message: "TypeError in render loop" }, 0],
  ["while the game is slow", 1, true, { message: "render: TypeError" }, 1],
  ["not while it is fast", 1, false, { message: "render: TypeError" }, 0],
  ["always", 2, false, { message: "x", stack: "at Boss.hit" }, 1],
  ["not for half of a pattern", 2, false, { message: "TypeError alone" }, 0],
])("offers a restart for listed errors: %s", (_case, restartErrorWindow, isSlow, error, count) => {
  Object.assign(SystemInfo, {
    restartOpen: 1,
    restartErrorWindow,
    restartErrorMessages: ["TypeError/render"],
    restartErrorStacks: ["Boss"],
  });
  RestartManager.init();
  RestartManager.inLowFrameRate = isSlow;
  Notifier.trigger(FrameEvent.ON_GAME_EXCEPTION, error);
  expect(showModal).toHaveBeenCalledTimes(count);
});

it("does nothing unless the operators enable it", () => {
  Object.assign(SystemInfo, { restartFrameRateWindow: 1, restartErrorWindow: 2, restartErrorMessages: [""] });
  RestartManager.init();
  runFrames(120, 4);
  Notifier.trigger(FrameEvent.ON_GAME_EXCEPTION, { message: "any" });
  expect(showModal).not.toHaveBeenCalled();
});
