import { beforeEach, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataByteRecorder, RECORD_STATUS } from "#scripts/game_data/gamedata_byte_recorder";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";

interface Params {
  success?(): void;
}

const platform = {
  hasScreenRecordAuth: vi.fn<(callback: (granted: boolean) => void) => void>(),
  startRecorder: vi.fn<(params: Params) => void>(),
  stopRecorder: vi.fn((params: Params) => params.success?.()),
  videoShare: vi.fn<(options: { success(): void; fail(): void }) => void>(),
};
core.setModule("RecorderManager", platform);

const tip = vi.spyOn(GF, "showTip").mockReturnValue();
const box = vi.spyOn(GF, "msgBox").mockReturnValue();
/** States that were reported to the button: whether a recording is running. */
const shownStates: boolean[] = [];
Notifier.listen(GameEventType.RECORDING_STATUS_CHANGED, () => {
  shownStates.push(GameDataByteRecorder._cur_status === RECORD_STATUS.RECORDING);
});

function start() {
  GameDataByteRecorder._cur_status = RECORD_STATUS.RECORDING;
  GameDataByteRecorder.startRecording();
}

function stop() {
  GameDataByteRecorder._cur_status = RECORD_STATUS.END;
  GameDataByteRecorder.endRecording();
}

beforeEach(() => {
  vi.clearAllMocks();
  shownStates.length = 0;
  SystemInfo.checkScreenRecordAuth = 0;
});

it("offers to share each clip once", () => {
  expect(GameDataByteRecorder._cur_status).toBe(RECORD_STATUS.START);
  for (const count of [1, 2, 3]) {
    start();
    expect(GameDataByteRecorder.start_record_time).toBeGreaterThan(0);
    expect(platform.startRecorder.mock.lastCall?.[0].success).toBeUndefined();
    stop();
    expect(box).toHaveBeenCalledTimes(count);
  }
  expect(GameDataByteRecorder._cur_status).toBe(0);
  expect(GameDataByteRecorder.start_record_time).toBe(0);
  expect(shownStates).toEqual([true, false, true, false, true, false]);

  const [{ content, btns = [] }] = box.mock.lastCall as Parameters<typeof GF.msgBox>;
  expect(content).toBe("i18n_740");
  expect(btns[0].callback).toBeUndefined();
  btns[1].callback?.();
  const options = platform.videoShare.mock.lastCall?.[0];
  options?.success();
  options?.fail();
  expect(tip.mock.calls).toEqual([["i18n_738"], ["i18n_739"]]);
});

it("records only with permission, and returns to its initial state without", () => {
  SystemInfo.checkScreenRecordAuth = 1;
  const decide = (granted: boolean) => platform.hasScreenRecordAuth.mock.lastCall?.[0](granted);
  start();
  expect(platform.startRecorder).not.toHaveBeenCalled();
  decide(false);
  expect(GameDataByteRecorder._cur_status).toBe(0);
  expect(shownStates).toEqual([false]);
  expect(tip.mock.calls).toEqual([["i18n_737"]]);

  start();
  decide(true);
  expect(platform.startRecorder).toHaveBeenCalledTimes(1);
  stop();
  start();
  stop();
  decide(true);
  expect(platform.startRecorder).toHaveBeenCalledTimes(1);
});

it("ignores calls in the wrong order", () => {
  GameDataByteRecorder.startRecording();
  GameDataByteRecorder.endRecording();
  expect([platform.startRecorder, platform.stopRecorder].map((call) => call.mock.calls)).toEqual([[], []]);
  expect(shownStates).toEqual([false]);
});
