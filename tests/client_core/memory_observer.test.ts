import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { FrameEvent } from "#scripts/client_core/events/event";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import "#scripts/client_core/main";
import { Notifier } from "#scripts/client_core/events/notifier";
import { MemoryObserver } from "#scripts/client_core/reports/memory_observer";
import { PerformanceObserver } from "#scripts/client_core/reports/performance_observer";

const uploadLogTimely = vi.spyOn(GALog, "uploadLogTimely").mockReturnValue(undefined);
const collect = vi.spyOn(core.Device, "garbageCollect").mockReturnValue(undefined);

beforeEach(() => {
  Object.assign(MemoryObserver, { $open: true, $reportRate: 1 });
  vi.clearAllMocks();
});

afterEach(() => {
  MemoryObserver.getCurrentInfo();
});

const triggerWarning = () => Notifier.trigger(FrameEvent.ON_MEMORY_WARNING);

it.each([
  [{}, 1, 1],
  [{ $reportRate: 0 }, 1, 0],
  [{ $open: false }, 0, 0],
])("a warning with %o frees memory %i times and is reported %i times", (settings, freed, reports) => {
  Object.assign(MemoryObserver, settings);
  triggerWarning();
  expect(collect).toHaveBeenCalledTimes(freed);
  expect(uploadLogTimely).toHaveBeenCalledTimes(reports);
  if (reports > 0) expect(uploadLogTimely.mock.calls[0][1]).toBe("err_mem");
});

it("a report counts the scene's nodes, and includes each note once", () => {
  const scene = new Node("scene");
  const parent = scene.addChild(new Node("list"));
  for (let i = 0; i < 2; i++) parent.addChild(new Node("cell"));
  game.runScene(scene);
  MemoryObserver.setSceneTag("shop");
  for (let note = 1; note <= 11; note++) MemoryObserver.addErrorInfo(`note ${note}`);
  const getInfo = () => JSON.parse(MemoryObserver.getCurrentInfo());
  const first = getInfo();
  expect(first).toMatchObject({
    nodeInfo: { count: 3, visibleCount: 1, unvisibleCount: 0, nodeMap: { list: 1, cell: 2 } },
    sceneTag: "scene:shop",
  });
  expect(first.errInfo.length).toBe(10);
  expect(first.errInfo[0]).toBe("note 2");
  expect(getInfo().errInfo).toEqual([]);
});

it("snapshots only include sources that have content", () => {
  PerformanceObserver.registSnapshot("Fight", () => ({ units: 3 }));
  PerformanceObserver.registSnapshot("Idle", () => undefined);
  expect(PerformanceObserver.getSnapshots()).toEqual({ Fight: { units: 3 } });
});
