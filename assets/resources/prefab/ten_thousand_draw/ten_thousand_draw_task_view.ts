import { part } from "#kit/build";
import { inner } from "#kit/panels";
import { table } from "#kit/windows";
import { milestoneCell } from "../hall/task/milestone_cell";
import { PAGE_SIZE, page, remainingTimeLabel } from "./parts";

const WIDTH = PAGE_SIZE.width - 12;
const BOARD_TOP = 60;

export default () =>
  page("ten_thousand_draw_task_view", "i18n_8000724", [
    remainingTimeLabel({ top: 4, right: 0, components: [part("common_countdown")] }),
    inner("board", { bottom: 0, width: PAGE_SIZE.width, height: PAGE_SIZE.height - BOARD_TOP }),
    table("list", milestoneCell("ten_thousand_draw_task_item", WIDTH), {
      bottom: 6,
      width: WIDTH,
      height: PAGE_SIZE.height - BOARD_TOP - 12,
      values: { spacing: 8, PaddingUp: 8, PaddingDown: 8 },
    }),
  ]);
