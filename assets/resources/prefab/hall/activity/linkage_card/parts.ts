import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { panel, ribbon } from "#kit/panels";

interface CardWindowOptions {
  width: number;
  height: number;
  /** Title of the window. Without it, the screen sets one. */
  title?: string;
  closeName?: string;
}

/** A small window of the card event: panel, purple ribbon, close button. */
export function cardWindow(name: string, options: CardWindowOptions, children: NodeData[]) {
  const { width, height, title = "", closeName = "btn_close" } = options;
  return node(name, DESIGN_SIZE, [
    panel("windowNode", { width, height }, [
      ...children,
      ribbon("ribbon", "", { y: height / 2 + 2, width: 440, color: "purple", labelName: "none:lab" }),
      label("title:lab", title, "title", { y: height / 2 + 6, width: 310, height: 60 }),
      roundButton(closeName, "close", { x: width / 2 - 22, y: height / 2 - 22 }),
    ]),
  ]);
}

/** A code with a button that copies it. */
export const codeRow = (options: { y?: number; bottom?: number; width: number }) =>
  nineSlice("code", "images/kit/field", { ...options, height: 76 }, [
    label("code:lab", "", "heading", { left: 20, width: options.width - 106, height: 50 }),
    sprite(
      "copy_btn",
      "images/kit/round_blue",
      { right: 8, width: 60, height: 60, components: [pressable()] },
      [sprite("icon", "images/icon/copy", { y: 2, width: 38, height: 38 })],
    ),
  ]);

/** A notice in place of an empty list. */
export const emptyListNotice = (text: string, options: { y: number }) =>
  node("none", { ...options, width: 480, height: 260, active: false }, [
    sprite("card", "images/hall/activity/linkage_card/back", {
      y: 50,
      width: 110,
      height: 154,
      opacity: 170,
    }),
    label("text:lab", text, "quiet", { y: -78, width: 480, height: 70, lineHeight: 32 }),
  ]);
