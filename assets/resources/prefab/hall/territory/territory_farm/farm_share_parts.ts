import type { NodeData } from "#engine/prefab";
import { label, node, skeleton, sprite } from "#kit/build";
import { type ButtonColor, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const INNER_WIDTH = WIDTH - 60;
const COLUMN_WIDTH = 178;

type Channel = readonly [icon: string, color: ButtonColor];

/**
 * A window in which the player asks others to do something on the farm, with a button for each of three chat
 * channels.
 */
export function shareWindow(
  name: string,
  { height, words, figure, world }: { height: number; words: NodeData[]; figure: string; world: Channel },
  extra: NodeData[] = [],
) {
  const channels: Channel[] = [world, ["guild_chat", "orange"], ["friends", "green"]];
  const columns = channels.map((_, index) => (index - 1) * COLUMN_WIDTH);
  return popUp(
    name,
    "i18n_202",
    { width: WIDTH, height, ribbon: "blue", panelName: "winNode", closeName: "btn_close" },
    [
      inner("field", { top: 58, width: INNER_WIDTH, height: 300, tone: "leaf" }),
      sprite("light", "images/common/glow", { top: 72, width: 290, height: 290, color: palette.yellow }),
      skeleton("crop", figure, { top: 322, scale: 1.1, animation: figure && "stand" }),
      ...words,
      node("task", { top: 450, width: INNER_WIDTH, height: 190 }, [
        ...channels.map(([icon, color], index) =>
          roundButton(`jump_btn${index + 1}`, color, {
            x: columns[index],
            y: 30,
            width: 108,
            icon: `images/icon/${icon}`,
          }),
        ),
        node("lab", { y: -60, width: INNER_WIDTH, height: 64 }, [
          ...columns.map((x, index) =>
            label(`lab${index + 1}`, "", "strong", {
              x,
              width: COLUMN_WIDTH - 10,
              height: 64,
              lineHeight: 30,
            }),
          ),
        ]),
      ]),
      ...extra,
    ],
  );
}

/** The text that the other players will read. */
export const messageLabel = (name: string, text: string) =>
  label(name, text, "text", { top: 372, width: INNER_WIDTH - 20, height: 70, lineHeight: 32 });
