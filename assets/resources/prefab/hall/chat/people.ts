import type { NodeData } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { row } from "#kit/panels";
import { LIST_SIZE } from "./message_list";

const ROW_SIZE = { width: LIST_SIZE.width - 8, height: 118 };

/** Arranges lines below each other. Hidden ones leave no gap. */
const linesLayout = part("Layout", { type: "column", alignX: "left", spacing: 1 });

/** A player in a list, with the possible actions at the right edge. */
export const personRow = (name: string, width: number, actions: NodeData[]): NodeData =>
  node(name, { width, height: ROW_SIZE.height }, [
    node("friends_item_view", { width, height: ROW_SIZE.height, components: [part("friends_item_view")] }, [
      row("bg", { width, height: ROW_SIZE.height - 8 }),
      node("content", { width, height: ROW_SIZE.height }, [
        node("head", { left: 12, width: 88, height: 88 }),
        node(
          "info",
          { left: 112, width: width - 300, height: 96, components: [pressable(0.98), linesLayout] },
          [
            node(
              "name",
              { width: width - 300, height: 34, components: [part("Layout", { alignX: "left" })] },
              [label("name:lab", "", "strong")],
            ),
            sprite("title", "", { width: 130, height: 32, active: false }),
            node(
              "extra",
              {
                width: width - 300,
                height: 30,
                components: [part("Layout", { alignX: "left", spacing: 12 })],
              },
              [
                node("fp", { width: 104, height: 30 }, [
                  sprite("icon", "images/icon/weapon", { left: 0, width: 30, height: 30 }),
                  label("fp:lab", "", "label", { left: 32, width: 72, height: 26 }),
                ]),
                label("tmp:lab", "", "brightTiny"),
              ],
            ),
          ],
        ),
      ]),
    ]),
    node(
      "actions",
      { right: 14, width: 160, height: 72, components: [part("Layout", { alignX: "right", spacing: 10 })] },
      actions,
    ),
  ]);

export const actionButton = (
  name: string,
  icon: string,
  color: "blue" | "green" | "red" | "orange" | "grey",
) => roundButton(name, color, { icon: `images/icon/${icon}`, iconSize: 48 });

/** A conversation in the list of conversations. */
export const sessionRow: NodeData = node("chat_session_item_view", ROW_SIZE, [
  row("bg", { width: ROW_SIZE.width, height: ROW_SIZE.height - 8 }),
  node("content", ROW_SIZE, [
    node("head", { left: 12, width: 88, height: 88 }),
    node("info", { left: 112, width: 320, height: 96, components: [linesLayout] }, [
      label("name:lab", "", "strong", { width: 310, height: 34, align: "left" }),
      label("msg:lab", "", "quiet", { width: 310, height: 30, align: "left" }),
      label("status:lab", "", "brightTiny", { width: 310, height: 26, align: "left" }),
    ]),
    node("right", { right: 16, width: 170, height: 96 }, [
      label("tmp:lab", "", "label", { right: 0, y: 26, width: 170, height: 28, align: "right" }),
      label("count:lab", "", "loss", { right: 0, y: -16, width: 120, height: 34, align: "right" }),
      sprite("icon", "images/icon/chat", { right: 4, width: 72, height: 72, components: [pressable()] }),
    ]),
  ]),
]);
