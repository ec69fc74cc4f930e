/*
 * Builds a pop-up with a division's icon and name above a table of rewards, whose rows come from
 * the arena's reward item.
 */
import { label, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";
import rewardItem, { ROW_SIZE } from "../../arena/arena_reward_item";

/**
 * Leaves 6 on each side of a row. The table runs from 200 to 912, 4 inside the board, which runs
 * from 196 to 916.
 */
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: 700 };

export default () =>
  popUp("progress_champion_reward_window", "i18n_12790", { width: 676, height: 990, ribbon: "green" }, [
    sprite("division:spr", "", { top: 52, x: -190, width: 130, height: 130 }),
    label("division:lab", "", textStyles.heading, { top: 94, x: 60, width: 360, height: 44 }),
    inner("board", { top: 196, ...LIST_SIZE, height: LIST_SIZE.height + 20 }),
    table("list", rewardItem, {
      top: 200,
      ...LIST_SIZE,
      height: LIST_SIZE.height + 12,
      values: { spacing: 8 },
    }),
  ]);
