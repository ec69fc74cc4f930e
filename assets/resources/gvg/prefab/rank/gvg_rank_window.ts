import { Prefab } from "#engine/prefab";
import { node, part } from "#kit/build";
import { inner, ribbon } from "#kit/panels";
import { popUp, table, tabs } from "#kit/windows";
import guildCell from "./gvg_rank_guild_cell";
import playerCell, { ROW_SIZE } from "./gvg_rank_player_cell";

const WIDTH = 668;
const HEIGHT = 1000;
const BOARD_SIZE = { width: ROW_SIZE.width + 20, height: HEIGHT - 282 };

const tabBar = tabs("toggleContainer", ["i18n_9950", "i18n_9952"], {
  tabWidth: 210,
  names: ["toggle0", "toggle1"],
});

const cellPrefabs = { playerCell: new Prefab(playerCell()), guildCell: new Prefab(guildCell()) };
const components = [part("gvg_rank_window", cellPrefabs)];

export default () =>
  popUp(
    "gvg_rank_window",
    "",
    { width: WIDTH, height: HEIGHT, panelName: "bg", closeName: "close", components },
    [
      node("TOP", { top: 62, width: WIDTH, height: 78 }, [
        node("togglebg", { width: WIDTH, height: 78 }, [tabBar]),
      ]),
      inner("bg", { top: 134, ...BOARD_SIZE }, [
        table("common_table_view", guildCell, {
          width: BOARD_SIZE.width,
          height: BOARD_SIZE.height - 12,
          values: { spacing: 8 },
        }),
        // The ribbon at the window's upper edge.
        {
          ...ribbon("Layout", "", { width: 440, color: "purple", labelName: "txt" }),
          y: BOARD_SIZE.height / 2 + 136,
        },
      ]),
      { ...playerCell(), y: 58 - HEIGHT / 2 + 24 },
      { ...guildCell(), y: 58 - HEIGHT / 2 + 24 },
    ],
  );
