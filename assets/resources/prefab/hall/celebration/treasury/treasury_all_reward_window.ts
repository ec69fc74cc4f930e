import { label, nineSlice, node } from "#kit/build";
import { TILE_SIZE } from "#kit/items";
import { inner, ribbon } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";

const ROW = { width: 600, height: 142 };
const LIST = { width: ROW.width + 12, height: 820 };
const CELL_STEP = ROW.width / 4;

const item = (index: number) =>
  node(`item${index}`, { x: (index - 2.5) * CELL_STEP, width: CELL_STEP, height: ROW.height }, [
    node("reward", { y: 14, width: TILE_SIZE, height: TILE_SIZE }),
    label("chance:lab", "", textStyles.strong, { y: -55, width: CELL_STEP - 10, height: 30 }),
  ]);

const line = () =>
  node("treasury_all_reward_cell", ROW, [
    node("title", ROW, [
      nineSlice("line", "images/kit/divider", { y: -54, width: ROW.width - 40, height: 10 }),
      ribbon("ribbon", "", { width: 420, height: 70, size: 32, color: "purple" }),
    ]),
    ...[1, 2, 3, 4].map(item),
  ]);

export default () =>
  popUp("treasury_all_reward_window", "i18n_676", { width: 664, height: 950 }, [
    inner("board", { top: 62, ...LIST }),
    table("list", line, { top: 68, ...LIST, height: LIST.height - 12 }),
  ]);
