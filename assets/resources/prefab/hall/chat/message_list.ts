import type { ComponentName } from "#engine/component";
import { type NodeData, Prefab, ref } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, rowLayout } from "#kit/buttons";
import { card } from "#kit/panels";
import { fill } from "#kit/windows";
import { CELL_WIDTH, cellsByKey } from "./cells";

export const LIST_SIZE = { width: CELL_WIDTH, height: 860 };

const BUTTON_OPTIONS = { width: 150, height: 60, size: 24 };

/** The menu of a message. Players can't report themselves. */
const menu = (name: ComponentName, anchorX: number, canReport: boolean): NodeData =>
  card(
    name,
    {
      width: 340,
      height: 84,
      anchorX,
      anchorY: 0,
      active: false,
      components: [part(name), part("Layout", { type: "row", spacing: 8, padding: 12, fits: true })],
    },
    [
      button("btn_copy", "blue", "i18n_592", BUTTON_OPTIONS),
      sprite("divider", "images/kit/divider", { width: 4, height: 44, active: canReport }),
      button("btn_report", "orange", "i18n_12038", { ...BUTTON_OPTIONS, pays: false, active: canReport }),
    ],
  );

/** The messages of a channel, with the menu that opens beside them. */
export const messageList = (name: string): NodeData =>
  node(
    name,
    {
      ...LIST_SIZE,
      components: [
        part("ScrollView", { content: ref("view.content") }),
        part("chat_scroll_view", {
          dependsPfbsToThis: Object.entries(cellsByKey).map(([key, data]) => ({
            key,
            prefabItem: new Prefab(data),
          })),
        }),
        fill(),
      ],
    },
    [
      node("view", { ...LIST_SIZE, components: [part("Mask"), fill()] }, [
        node("content", {
          anchorY: 1,
          y: LIST_SIZE.height / 2,
          width: LIST_SIZE.width,
          height: LIST_SIZE.height,
        }),
      ]),
      nineSlice(
        "new_msg",
        "images/kit/pill",
        { bottom: 10, pinned: true, width: 250, height: 52, active: false, components: [pressable()] },
        [
          node("line", { width: 240, height: 40, components: [rowLayout(6)] }, [
            sprite("arrow", "images/icon/arrow_down", { width: 32, height: 32 }),
            label("text:lab", "i18n_148", "brightSmall"),
          ]),
        ],
      ),
      menu("chat_popup_menu_others", 0, true),
      menu("chat_popup_menu_mine", 1, false),
    ],
  );

/** A notice for a chat without messages. */
export const emptyChatNotice = (text: string): NodeData =>
  node("none", { width: 480, height: 220, active: false }, [
    sprite("picture", "images/icon/chat", { y: 40, width: 130, height: 130, opacity: 150 }),
    label("text:lab", text, "quiet", { y: -68, width: 480, height: 64 }),
  ]);
