/*
 * Builds a pop-up that presents a division, with its icon and name on a board, above a fixed text
 * and a confirm button. The title, icon and name start empty. The text shrinks, so that long
 * translations still fit into 530 by 100.
 */
import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp } from "#kit/windows";

export default () =>
  popUp(
    "mining_rank_first_window",
    "",
    { width: 600, height: 640, ribbon: "green", titleName: "title:lab" },
    [
      inner("board", { top: 60, width: 548, height: 300, tone: "sky" }),
      sprite("division:spr", "", { top: 72, width: 210, height: 210 }),
      label("division:lab", "", textStyles.heading, { top: 296, width: 480, height: 46 }),
      label("text", "i18n_26000113", "text", {
        top: 376,
        width: 530,
        height: 100,
        lineHeight: 34,
        overflow: "shrink",
      }),
      button("sure:but", "green", "i18n_27", { bottom: 34, width: 280, height: 94 }),
    ],
  );
