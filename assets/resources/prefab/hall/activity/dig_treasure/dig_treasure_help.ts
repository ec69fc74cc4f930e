import { Prefab } from "#engine/prefab";
import { DESIGN_SIZE, node, part } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { panel, ribbon } from "#kit/panels";
import { table, tabs } from "#kit/windows";
import helpCell from "./dig_treasure_help_cell";
import rewardCell from "./dig_treasure_level_reward_cell";

const BOARD_SIZE = { width: 656, height: 900 };
const LIST_SIZE = { width: 600, height: 820 };

export default () =>
  node(
    "dig_treasure_help",
    {
      ...DESIGN_SIZE,
      components: [part("dig_treasure_help", { linePrefab: new Prefab(helpCell()) })],
    },
    [
      panel("bg", { ...BOARD_SIZE, y: -30 }, [
        ribbon("title", "i18n_281", { y: BOARD_SIZE.height / 2 + 106, color: "orange" }),
        tabs("toggleGroup", ["i18n_15884", "i18n_15885"], { y: BOARD_SIZE.height / 2 + 26, tabWidth: 220 }),
        table("reward_table_view", rewardCell, { ...LIST_SIZE, values: { spacing: 10 } }),
        node("help_list", { ...LIST_SIZE, active: false }, [
          node("content", {
            top: 0,
            ...LIST_SIZE,
            components: [part("Layout", { type: "column", spacing: 12, alignY: "top" })],
          }),
        ]),
        roundButton("close", "close", { x: BOARD_SIZE.width / 2 - 22, y: BOARD_SIZE.height / 2 - 22 }),
      ]),
    ],
  );
