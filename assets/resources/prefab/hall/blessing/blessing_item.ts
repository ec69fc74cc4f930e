import { bar } from "#kit/bars";
import { label, nineSlice, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner } from "#kit/panels";

export const CELL_SIZE = { width: 204, height: 440 };

const BUTTON_AREA = { bottom: 18, width: 180, height: 80 };

/** A blessing, on a tall card beside the others. */
export default () =>
  card("blessing_item", CELL_SIZE, [
    inner("active_bg", { width: CELL_SIZE.width - 16, height: CELL_SIZE.height - 18, y: 1, tone: "leaf" }),
    sprite("rays", "images/kit/rays", { top: 4, width: 170, height: 170, opacity: 170 }),
    sprite("icon:spr", "", { top: 34, width: 108, height: 108 }),
    nineSlice("tag", "images/kit/level_tag", { left: 10, top: 10, width: 78, height: 30 }, [
      label("level:lab", "", "brightTiny", { y: 1, width: 66, height: 26 }),
    ]),
    label("title:lab", "", "strong", { top: 148, width: 186, height: 36 }),
    label("desc:lab", "", "text", { top: 184, width: 186, height: 44, lineHeight: 24 }),
    label("bonus:lab", "", "gain", { top: 228, width: 186, height: 36 }),
    bar("bar", { top: 268, width: 174, height: 34, color: "green", text: "", labelName: "exp:lab" }),
    label("duration:lab", "", "quiet", { top: 306, width: 180, height: 30 }),
    nineSlice("time", "images/kit/pill", { bottom: 36, width: 170, height: 44 }, [
      sprite("clock", "images/icon/clock", { left: -2, width: 44, height: 44 }),
      label("time:lab", "", "brightSmall", { x: 18, width: 110, height: 34 }),
    ]),
    button("free:but", "green", "i18n_201", BUTTON_AREA),
    button("ad:but", "orange", "", {
      ...BUTTON_AREA,
      extra: [
        label("label:lab", "i18n_201", "smallButton", { y: 4, width: 150, height: 50 }),
        sprite("video", "images/kit/badge_video", { x: 78, y: 30, width: 42, height: 42 }),
      ],
    }),
  ]);
