import { Prefab, ref } from "#engine/prefab";
import { label, node, part } from "#kit/build";
import { row } from "#kit/panels";
import selectItem from "./cuju_reward_select_item";

const SIZE = { width: 632, height: 238 };
const LIST_SIZE = { width: 600, height: 178 };

/** The prizes of a tier. They scroll to the right. */
export default () =>
  row(
    "cuju_reward_select_cell",
    { ...SIZE, components: [part("cuju_reward_select_cell", { item: new Prefab(selectItem()) })] },
    [
      node("tittle", { top: 10, width: 600, height: 40 }, [
        node(
          "layout",
          {
            width: 600,
            height: 40,
            components: [part("Layout", { type: "row", spacing: 16, alignX: "left" })],
          },
          [label("lab1", "", "heading"), label("lab2", "", "quiet")],
        ),
      ]),
      node(
        "ScrollView",
        {
          bottom: 8,
          ...LIST_SIZE,
          components: [part("ScrollView", { content: ref("view.grid"), horizontal: true, vertical: false })],
        },
        [
          node("view", { ...LIST_SIZE, components: [part("Mask")] }, [
            node("grid", {
              x: -300,
              anchorX: 0,
              ...LIST_SIZE,
              components: [part("Layout", { type: "row", spacing: 10, alignX: "left", fits: true })],
            }),
          ]),
        ],
      ),
    ],
  );
