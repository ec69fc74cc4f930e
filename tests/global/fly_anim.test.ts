import { afterEach, expect, it, vi } from "vitest";
import "#scripts/client_core/main";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { FlyAnimCtr } from "#scripts/global/widgets/fly_anim_new";
import { openEmptyScene, play } from "../client_core/test_scene";

afterEach(() => vi.restoreAllMocks());

it("icons fly to the counter of their item, and disappear there", async () => {
  vi.spyOn(GF, "setTexture").mockReturnValue();
  const layer = openEmptyScene().window.addComponent(FlyAnimCtr);
  layer.node.setPosition(50, 0);
  const fly = (endWorldPos?: { x: number; y: number }) =>
    Notifier.trigger(GameEventType.FlyItem, {
      flyType: FlyAnimType.Small,
      itemId: 11011002,
      itemNum: 3,
      startWorldPosOrNode: { x: 0, y: -100 },
      endWorldPos,
      scale: 1.5,
    });
  FlyAnimCtr.targetPosMap[11011002] = { x: 200, y: 300 };
  fly();
  await play(0.15);
  expect(layer.node.children).toHaveLength(3);
  await play(0.55);
  const [first] = layer.node.children;
  expect(first.scale).toBe(1.5);
  await play(0.05);
  expect(first.worldPosition.x).toBeGreaterThan(100);
  await play(0.5);
  expect(layer.node.children).toHaveLength(0);
  layer.enabled = false;
  fly();
  await play(0.1);
  expect(layer.node.children).toHaveLength(0);
});

it("the callback for the last icon is called once", async () => {
  vi.spyOn(GF, "setTexture").mockReturnValue();
  const layer = openEmptyScene().window.addComponent(FlyAnimCtr);
  const finished = vi.fn();
  for (const count of [60, 0])
    layer.playWithScale(
      FlyAnimType.Concrete,
      1,
      count,
      { x: 0, y: 0 },
      { x: 9, y: 9 },
      1.5,
      undefined,
      finished,
    );
  await play(0.8);
  expect(finished).toHaveBeenCalledOnce();
  await play(1);
  expect(finished).toHaveBeenCalledTimes(2);
});
