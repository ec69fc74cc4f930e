import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { textStyles } from "#kit/text";
import { table } from "#kit/windows";
import { dailyTaskCell } from "#prefab/hall/task/daily_task_cell";
import { BOARD_SIZE, themedBoard } from "../board";
import { partPage } from "../page_size";

const LIST_SIZE = { width: 672, height: BOARD_SIZE.height - 100 };

const reward = node("reward", { left: 14, width: 96, height: 96 });

export default () =>
  partPage("cele_task_main_view", [
    themedBoard([
      ["images/event/balloon", -236, 110, 164],
      ["images/hall/celebration/icon/CelebrationTasks", 0, 210, 210],
      ["images/event/lantern", 236, 118, 166],
    ]),
    table("common_table_view", dailyTaskCell("cele_task_item", LIST_SIZE.width - 8, [reward]), {
      ...LIST_SIZE,
      bottom: 84,
      pinned: true,
      values: { spacing: 8, PaddingUp: 8, PaddingDown: 8 },
    }),
    nineSlice(
      "refresh_time",
      "images/kit/pill",
      { bottom: 22, pinned: true, width: 440, height: 52, components: [part("common_countdown")] },
      [
        sprite("clock", "images/icon/clock", { left: -4, width: 54, height: 54 }),
        label("time:lab", "", textStyles.brightSmall, { x: 20, width: 360, height: 42 }),
      ],
    ),
    button("testBtn", "grey", "i18n_402", {
      x: 290,
      bottom: 20,
      pinned: true,
      width: 110,
      height: 60,
      active: false,
    }),
  ]);
