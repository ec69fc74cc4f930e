import type { ComponentName } from "#engine/component";
import { type NodeData, Prefab } from "#engine/prefab";
import { DESIGN_SIZE, node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { itemCell } from "#kit/items";
import { blocker, inner, newTag, panel, ribbon } from "#kit/panels";
import { scrollArea } from "#kit/windows";
import { drawButton } from "./parts";

const WIDTH = 688;
const HEIGHT = 1096;
/**
 * Size of the list. Its seven rows show all 35 items of a `max` draw. Only the much larger `pro` draw needs
 * scrolling.
 */
const LIST_SIZE = { width: 640, height: 856 };

const rewardCell = itemCell("draw_reward_item");
/** A tag on new items, or an arrow on those that are better than what the player wears. */
const marks = [
  newTag("new", { x: 30, y: 46, active: false }),
  sprite("better", "images/kit/up", { x: 42, y: 42, width: 34, height: 38, active: false }),
];
const drawnItem = { ...rewardCell, children: rewardCell.children?.concat(marks) };

/** Rows of five items, beginning at the top. */
const listLayout = part("Layout", {
  type: "grid",
  columns: 5,
  spacing: [12, 8],
  padding: 10,
  alignX: "left",
  alignY: "top",
  fits: true,
});

/** The window with the results of a draw. `buttonComponent` is the component of its buttons. */
export function rewardWindow(
  name: ComponentName,
  buttonComponent: ComponentName,
  nodesBehind: NodeData[] = [],
): NodeData {
  return node(
    name,
    {
      ...DESIGN_SIZE,
      components: [part(name, { rewardPrefab: new Prefab(drawnItem) })],
    },
    [
      ...nodesBehind,
      panel("window", { width: WIDTH, height: HEIGHT, y: 20 }, [
        inner("board", { top: 66, width: LIST_SIZE.width + 16, height: LIST_SIZE.height + 16 }),
        scrollArea("list", { top: 74, ...LIST_SIZE, layout: listLayout }),
        node(
          "buttons",
          { bottom: 30, width: 660, height: 110, components: [part("Layout", { type: "row", spacing: 8 })] },
          [
            drawButton("min", buttonComponent, {}),
            drawButton("max", buttonComponent, {}),
            drawButton("pro", buttonComponent, {}),
          ],
        ),
        blocker("block", { y: 40, width: LIST_SIZE.width, height: LIST_SIZE.height }),
        ribbon("ribbon", "i18n_272", { y: HEIGHT / 2, width: 380, color: "orange" }),
        roundButton("close", "close", { x: WIDTH / 2 - 22, y: HEIGHT / 2 - 22 }),
      ]),
    ],
  );
}
