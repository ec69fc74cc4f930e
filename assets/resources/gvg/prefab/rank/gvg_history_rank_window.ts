import { Prefab } from "#engine/prefab";
import { label, node, part } from "#kit/build";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import guildCell from "./gvg_rank_guild_cell";
import playerCell, { ROW_SIZE } from "./gvg_rank_player_cell";

const PANEL_SIZE = { width: 668, height: 960 };
const BOARD_SIZE = { width: ROW_SIZE.width + 20, height: PANEL_SIZE.height - 152 };

export default () => {
  const window = popUp(
    "gvg_history_rank_window",
    "i18n_31710041",
    { ...PANEL_SIZE, ribbon: "purple", panelName: "bg", closeName: "close" },
    [
      node("Layout", { top: 58, width: BOARD_SIZE.width, height: 48 }, [
        label("txt", "", "heading", { width: BOARD_SIZE.width, height: 44 }),
      ]),
      inner("bg", { top: 116, ...BOARD_SIZE }, [
        table("common_table_view", guildCell, {
          width: BOARD_SIZE.width,
          height: BOARD_SIZE.height - 12,
          values: { spacing: 8 },
        }),
      ]),
    ],
  );
  const cellPrefabs = {
    gvg_rank_player_cell: new Prefab(playerCell()),
    gvg_rank_guild_cell: new Prefab(guildCell()),
  };
  return { ...window, components: [part("guild_gvg_history_rank_window", cellPrefabs)] };
};
