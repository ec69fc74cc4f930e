import { Prefab } from "#engine/prefab";
import { label, node, part } from "#kit/build";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import guildCell from "./gvg_rank_guild_cell";
import playerCell, { ROW } from "./gvg_rank_player_cell";

const PANEL = { width: 668, height: 960 };
const BOARD = { width: ROW.width + 20, height: PANEL.height - 152 };

export default () => {
  const window = popUp(
    "gvg_history_rank_window",
    "i18n_31710041",
    { ...PANEL, ribbon: "purple", panelName: "bg", closeName: "close" },
    [
      node("Layout", { top: 58, width: BOARD.width, height: 48 }, [
        label("txt", "", "heading", { width: BOARD.width, height: 44 }),
      ]),
      inner("bg", { top: 116, ...BOARD }, [
        table("common_table_view", guildCell, {
          width: BOARD.width,
          height: BOARD.height - 12,
          values: { spacing: 8 },
        }),
      ]),
    ],
  );
  const cells = {
    gvg_rank_player_cell: new Prefab(playerCell()),
    gvg_rank_guild_cell: new Prefab(guildCell()),
  };
  return { ...window, components: [part("guild_gvg_history_rank_window", cells)] };
};
