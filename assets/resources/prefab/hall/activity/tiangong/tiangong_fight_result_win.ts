/*
 * Provides the frame for both results of a palace fight, and builds the one for a win.
 * `journeyResult` puts the given children between the floor label and the tickets, so callers
 * supply only the middle part and the buttons. Positions in the children count from the window's
 * edges and have to fit the chosen height.
 */
import type { NodeData } from "#engine/prefab";
import { pill } from "#kit/bars";
import { label, node, part, skeleton } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, type RibbonColor } from "#kit/panels";
import { popUp } from "#kit/windows";
import { BORROWED_GLOOP } from "./tiangong_parts";

const WIDTH = 620;

/**
 * `height` also moves the gloop: it stands behind the window at half the height minus 12, so at
 * 268 for a window of 560.
 */
interface JourneyResultOptions {
  title: string;
  ribbon: RibbonColor;
  height: number;
  /** Animation of the gloop that looks over the edge. */
  animation: string;
}

/** The result of a fight for a floor of the palace. The tickets show whether the player can fight again. */
export const journeyResult = (
  name: string,
  { title, ribbon, height, animation }: JourneyResultOptions,
  children: NodeData[],
) =>
  popUp(
    name,
    title,
    {
      width: WIDTH,
      height,
      ribbon,
      behind: [skeleton("friend", BORROWED_GLOOP, { y: height / 2 - 12, scale: 1.5, animation })],
    },
    [
      label("floor:lab", "", "heading", { top: 58, width: 420, height: 42 }),
      ...children,
      pill("tickets", "images/item/item_11021007", "", { bottom: 158, width: 170 }),
    ],
  );

/**
 * One node, created at load and used by both results. With the other button at x 142, 24 remain
 * between them, and their tops at 138 stay 20 below the tickets.
 */
export const confirmButton = button("sure:but", "blue", "i18n_176", {
  x: -142,
  bottom: 38,
  width: 260,
  height: 100,
});

/**
 * A function, unlike `confirmButton`, because the name and text differ: "next:but" after a win,
 * "retry:but" after a loss.
 */
export const againButton = (name: string, text: string) =>
  button(name, "green", text, { x: 142, bottom: 38, width: 260, height: 100 });

/**
 * `items` starts empty and covers the same height as the board, so prizes added to it line up in a
 * row on the board, 22 apart.
 */
export default () =>
  journeyResult(
    "tiangong_fight_result_win",
    { title: "i18n_31460008", ribbon: "green", height: 560, animation: "win" },
    [
      label("reward", "i18n_11849", "quiet", { top: 108, width: 420, height: 32 }),
      inner("board", { top: 148, width: 560, height: 164 }),
      node("items", {
        top: 148,
        width: 540,
        height: 164,
        components: [part("Layout", { type: "row", spacing: 22 })],
      }),
      confirmButton,
      againButton("next:but", "i18n_171"),
    ],
  );
