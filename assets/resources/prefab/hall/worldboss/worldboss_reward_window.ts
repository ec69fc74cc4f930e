import { label } from "#kit/build";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table, tabs } from "#kit/windows";
import rewardItem, { ROW_SIZE } from "../arena/arena_reward_item";

const WIDTH = 676;
const HEIGHT = 1010;
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: 730 };

export default () =>
  popUp("worldboss_reward_window", "i18n_376", { width: WIDTH, height: HEIGHT, ribbon: "green" }, [
    label("boss:lab", "", textStyles.heading, { top: 62, width: 560, height: 40 }),
    label("text", "i18n_31520006", textStyles.quiet, { top: 104, width: 590, height: 32 }),
    tabs("tabs", ["i18n_9952", "i18n_9950"], { top: 146, tabWidth: 260 }),
    inner("board", { top: 222, ...LIST_SIZE, height: LIST_SIZE.height + 20 }),
    table("list", rewardItem, {
      top: 226,
      ...LIST_SIZE,
      height: LIST_SIZE.height + 12,
      values: { spacing: 8 },
    }),
  ]);
