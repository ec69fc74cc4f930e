import { label, nineSlice, node } from "#kit/build";
import { TILE_SIZE } from "#kit/items";
import { inner, ribbon } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";

const ROW_SIZE = { width: 600, height: 142 };
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: 820 };
const CELL_STEP = ROW_SIZE.width / 4;

const rewardCell = (index: number) =>
  node(`item${index}`, { x: (index - 2.5) * CELL_STEP, width: CELL_STEP, height: ROW_SIZE.height }, [
    node("reward", { y: 14, ...TILE_SIZE }),
    label("chance:lab", "", textStyles.strong, { y: -55, width: CELL_STEP - 10, height: 30 }),
  ]);

const line = () =>
  node("treasury_all_reward_cell", ROW_SIZE, [
    node("title", ROW_SIZE, [
      nineSlice("line", "images/kit/divider", { y: -54, width: ROW_SIZE.width - 40, height: 10 }),
      ribbon("ribbon", "", { width: 420, height: 70, size: 32, color: "purple" }),
    ]),
    ...[1, 2, 3, 4].map(rewardCell),
  ]);

export default () =>
  popUp("treasury_all_reward_window", "i18n_676", { width: 664, height: 950 }, [
    inner("board", { top: 62, ...LIST_SIZE }),
    table("list", line, { top: 68, ...LIST_SIZE, height: LIST_SIZE.height - 12 }),
  ]);
