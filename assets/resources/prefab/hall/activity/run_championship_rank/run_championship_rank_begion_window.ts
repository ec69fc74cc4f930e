/*
 * Builds a pop-up that lists championship rewards below a race icon, the division's name and a
 * fixed text. Only the name and the table depend on data.
 */
import { label, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";
import rewardItem, { ROW_SIZE } from "../../arena/arena_reward_item";

/**
 * The extra 12 leaves 6 beside each row. Board and table add to this height separately, 20 and 12,
 * so the table keeps 4 inside the board at both ends.
 */
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: 700 };

export default () =>
  popUp("run_championship_rank_begion_window", "i18n_787", { width: 676, height: 990, ribbon: "orange" }, [
    sprite("icon", "images/icon/race", { top: 56, x: -210, width: 120, height: 120 }),
    label("division:lab", "", textStyles.heading, { top: 74, x: 56, width: 380, height: 44 }),
    label("text", "i18n_31580006", "quiet", { top: 122, x: 56, width: 400, height: 34 }),
    inner("board", { top: 196, ...LIST_SIZE, height: LIST_SIZE.height + 20 }),
    table("list", rewardItem, {
      top: 200,
      ...LIST_SIZE,
      height: LIST_SIZE.height + 12,
      values: { spacing: 8 },
    }),
  ]);
