import { bar, countdown } from "#kit/bars";
import { label, node, sliced, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { badgedButton } from "#kit/gear";
import { inner, row } from "#kit/panels";
import { table } from "#kit/windows";

const WIDTH = 640;
const HEIGHT = 890;
const LIST = { width: WIDTH - 16, height: HEIGHT - 76 };
const ROW = { width: LIST.width - 8, height: 132 };
const BUTTON = { right: 14, width: 152, height: 76 };
const BAR = { x: -36, y: -34, width: 270, height: 30 };

const title = label("lbl:lab", "", "smallButton", { width: 128, height: 62, lineHeight: 30 });

const cell = node("daily_task_item", ROW, [
  row("normal_bg", ROW),
  inner("complete_bg", { ...ROW, tone: "leaf" }),
  node("item", { left: 14, width: 96, height: 96 }, [
    sprite("slot", "images/kit/slot", { width: 96, height: 96 }),
    sprite("icon:spr", "", { y: 3, width: 76, height: 76 }),
    label("num:lab", "", "brightTiny", { y: -35, width: 90, height: 26 }),
  ]),
  label("desc:lab", "", "strong", { x: -36, y: 20, width: 270, height: 64, lineHeight: 31, align: "left" }),
  bar("progress_bar:pro", { ...BAR, color: "yellow" }),
  bar("complete_progress_bar:pro", { ...BAR, color: "green" }),
  badgedButton("get_reward:but", "green", "", { ...BUTTON, extra: [title] }),
  button("get_reward_ad:but", "blue", "", {
    ...BUTTON,
    extra: [
      title,
      sprite("video", "images/kit/badge_video", { width: 52, height: 52 }),
      sprite("share", "images/icon/share", { width: 52, height: 52 }),
    ],
  }),
  node("mask_bg", { left: 14, width: 96, height: 96 }, [
    sprite("tick", "images/kit/check", { width: 58, height: 58 }),
  ]),
  sliced("week_task_tag", "images/kit/level_tag", { left: -4, top: -8, width: 110, height: 30 }, [
    label("text:lab", "", "brightTiny", { y: 1, width: 98, height: 24 }),
  ]),
]);

export default () =>
  node("daily_task_view", { width: WIDTH, height: HEIGHT }, [
    countdown("refresh", "", { top: 8, width: 196, height: 44 }),
    inner("board", { bottom: 0, width: WIDTH, height: LIST.height + 12 }),
    table("common_table_view", cell, {
      bottom: 6,
      ...LIST,
      values: { spacing: 8, PaddingUp: 8, PaddingDown: 8 },
    }),
    node("fly_anim", { width: WIDTH, height: HEIGHT }),
  ]);
