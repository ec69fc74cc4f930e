import { countdown } from "#kit/bars";
import { node } from "#kit/build";
import { inner } from "#kit/panels";
import { table } from "#kit/windows";
import { dailyTaskCell } from "./daily_task_cell";

const WIDTH = 640;
const HEIGHT = 890;
const LIST_SIZE = { width: WIDTH - 16, height: HEIGHT - 76 };

export default () =>
  node("daily_task_view", { width: WIDTH, height: HEIGHT }, [
    countdown("refresh", "", { top: 8, width: 196, height: 44 }),
    inner("board", { bottom: 0, width: WIDTH, height: LIST_SIZE.height + 12 }),
    table("common_table_view", dailyTaskCell("daily_task_item", LIST_SIZE.width - 8), {
      bottom: 6,
      ...LIST_SIZE,
      values: { spacing: 8, PaddingUp: 8, PaddingDown: 8 },
    }),
    node("fly_anim", { width: WIDTH, height: HEIGHT }),
  ]);
