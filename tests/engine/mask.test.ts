import { afterEach, expect, it } from "vitest";
import { game } from "#engine/game";
import { Node, NodeEvent } from "#engine/node";
import { touches } from "#engine/touch";
import { Mask } from "#engine/widgets/mask";

afterEach(() => {
  game.runScene(new Node("empty"));
});

const middle = [0, 0] as const;
const edge = [0, 45] as const;
const corner = [95, 45] as const;
const outside = [150, 0] as const;

it.each([
  [{}, [true, true, true, false]],
  [{ shape: "ellipse" }, [true, true, false, false]],
  [{ shape: "rounded", radius: 30 }, [true, true, false, false]],
  [{ shape: "rounded", radius: 2 }, [true, true, true, false]],
  [{ shape: "ellipse", inverted: true }, [false, false, true, true]],
])("a mask %j limits touches to its shape", (values, expected) => {
  const scene = new Node("scene");
  const hole = scene.addChild(new Node("hole"));
  hole.setSize(200, 100);
  const mask = hole.addComponent(Mask, values);
  const below = hole.addChild(new Node("below"));
  below.setSize(1000, 1000);
  let takenCount = 0;
  below.on(NodeEvent.touchStart, () => takenCount++);
  game.runScene(scene);
  const getTakenTouches = () =>
    [middle, edge, corner, outside].map(([x, y], id) => {
      takenCount = 0;
      touches.start(id, x, y);
      touches.cancel(id);
      return takenCount === 1;
    });
  expect(getTakenTouches()).toEqual(expected);
  mask.enabled = false;
  expect(getTakenTouches()).toEqual([true, true, true, true]);
});
