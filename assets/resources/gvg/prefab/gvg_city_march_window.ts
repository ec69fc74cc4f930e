import { Prefab } from "#engine/prefab";
import { label, node, part } from "#kit/build";
import { inner, ribbon } from "#kit/panels";
import { popUp, table, tabs } from "#kit/windows";
import { marchCell, marchFightCell, ROW_SIZE } from "./gvg_city_cells";

const WIDTH = 656;
const HEIGHT = 940;
const BOARD_SIZE = { width: ROW_SIZE.width + 16, height: HEIGHT - 210 };

const tabBar = tabs("toggleContainer", ["i18n_9916", "i18n_9917", "i18n_12403"], {
  tabWidth: 196,
  names: ["toggle0", "toggle1", "toggle2"],
});

const cellPrefabs = { marchCell: new Prefab(marchCell()), fightCell: new Prefab(marchFightCell()) };
const components = [part("gvg_city_march_window", cellPrefabs)];

export default () =>
  popUp(
    "gvg_city_march_window",
    "",
    { width: WIDTH, height: HEIGHT, panelName: "bg", closeName: "close", components },
    [
      label("txt", "", "quiet", { top: 56, width: WIDTH - 80, height: 34 }),
      node("TOP", { top: 98, width: WIDTH, height: 78 }, [
        node("togglebg", { width: WIDTH, height: 78 }, [tabBar]),
      ]),
      inner("bg", { top: 170, ...BOARD_SIZE }, [
        node("content", BOARD_SIZE, [
          table("common_table_view", marchCell(), {
            ...BOARD_SIZE,
            height: BOARD_SIZE.height - 12,
            values: { spacing: 8 },
          }),
          label("nobody", "i18n_31610035", "quiet", { width: BOARD_SIZE.width - 60, height: 34 }),
        ]),
      ]),
      // The city's name is a separate node in front of the ribbon.
      ribbon("ribbon", "", { y: HEIGHT / 2 + 2, width: 440, labelName: "none" }),
      label("title", "", "title", { y: HEIGHT / 2 + 6, width: 310, height: 64 }),
    ],
  );
