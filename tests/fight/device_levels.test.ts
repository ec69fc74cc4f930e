import "#scripts/client_core/main";
import { afterEach, beforeEach, expect, it } from "vitest";
import { game } from "#engine/game";
import type { Camera } from "#engine/widgets/camera";
import { DebugList } from "#scripts/client_core/debug/debug_list";
import { core } from "#scripts/client_core/modules/core_module";
import { currentFight } from "#scripts/fight/current_fight";
import { FDAdapter, FightEffectLevel } from "#scripts/fight/fight_device_adapter";
import "#scripts/fight/fight_debug_list";
import { GlobalData } from "#scripts/fight/global_data";
import { AppConst } from "#scripts/protocol/app_const";

const setLevel = (level: number) => {
  core.Device.testBenchMarkLevel = level;
  FDAdapter.updateLevel();
};
const read = () => [true, false].map((canBeLowered) => FDAdapter.getConfig("$effHitMaxCount", canBeLowered));

/** Runs sixteen frames, after which the frame rate is checked. */
const runFrames = (seconds: number) => {
  for (let i = 0; i < 16; i++) game.step(seconds);
};

beforeEach(() => {
  GlobalData.FightCamera = {} as Camera;
  setLevel(FightEffectLevel.High);
});

afterEach(() => {
  GlobalData.FightCamera = undefined;
  currentFight.type = undefined;
  FDAdapter.autoLevel = FightEffectLevel.Default;
  setLevel(-1);
});

it("shows fewer effects while frames are slow, and more again step by step", () => {
  const levels = [0.05, 0.03, 0.03, 0.038].map((seconds) => {
    runFrames(seconds);
    return [FDAdapter.autoLevel, ...read()];
  });
  expect(levels).toEqual([
    [FightEffectLevel.Low, 1, 4],
    [FightEffectLevel.Mid, 2, 4],
    [FightEffectLevel.Default, 4, 4],
    [FightEffectLevel.Mid, 2, 4],
  ]);
});

it("shows duels with few effects on every device", () => {
  currentFight.type = AppConst.ArenaPVPType;
  expect(read()).toEqual([1, 1]);
});

it("lets testers switch between the levels", () => {
  const [entry] = DebugList.find(({ title }) => title === "设备性能")?.list ?? [];
  const getTitle = () => (entry.title as () => string)();
  const seen = Array.from({ length: 4 }, () => {
    entry.callfunc?.();
    return [getTitle(), ...read()];
  });
  expect(seen.map(([title]) => title)).toEqual(["设备性能-低", "设备性能-中", "设备性能-高", "设备性能-低"]);
  expect(seen.map(([, value]) => value)).toEqual([1, 2, 4, 1]);
  expect(core.ConsoleTool.getContentInfo()).toContain(" Lv:0");
});
