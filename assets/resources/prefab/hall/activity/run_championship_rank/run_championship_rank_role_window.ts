import { label, node, part } from "#kit/build";
import { button, inLine } from "#kit/buttons";
import { plate, sheet } from "#kit/panels";
import { texts } from "#kit/text";
import { page } from "#kit/windows";
import { grounds } from "../../arena/arena_parts";
import selectHeroesCell from "../../lineup/select_heroes_cell";
import selectHeroesTopCell, { place } from "../../lineup/select_heroes_top_cell";
import { gloopList } from "../../personal/role/personal_role_cell";

/** Where the gloops to choose from begin. */
const SHEET = 440;
const SCALE = 0.64;
const COLUMN = 139;

/** In the order in which they run. */
const runner = (turn: number) => ({
  ...place("cell", "images/hall/role/role_pos_bg0", `${turn}`),
  scaleX: SCALE,
  scaleY: SCALE,
});

const align = (top: number) => [part("Align", { top })];

export default () =>
  page("run_championship_rank_role_window", "i18n_811", { ribbon: "orange" }, [
    grounds({ y: 360, components: align(0) }, "grass"),
    plate("hint", { y: 494, width: 620, height: 48, components: align(122) }, [
      label("text:lab", "", texts.brightSmall, { width: 590, height: 32 }),
    ]),
    node(
      "runners",
      { y: 340, width: 720, height: 130, components: [...align(250), inLine(0)] },
      Array.from({ length: 5 }, (_, i) =>
        node(`place${i + 1}`, { width: COLUMN, height: 130 }, [runner(i + 1)]),
      ),
    ),
    node("podium", { y: 320, width: 720, height: 220, components: align(206) }, [
      { ...selectHeroesTopCell(), name: "place", scaleX: 1.15, scaleY: 1.15 },
    ]),
    sheet(
      "sheet",
      { width: 720, height: 1280 - SHEET, components: [part("Align", { top: SHEET, bottom: 0 })] },
      [
        gloopList(selectHeroesCell(), { top: 26, bottom: 126 }),
        button("save:but", "green", "i18n_8", {
          width: 328,
          height: 92,
          components: [part("Align", { bottom: 20 })],
        }),
      ],
    ),
  ]);
