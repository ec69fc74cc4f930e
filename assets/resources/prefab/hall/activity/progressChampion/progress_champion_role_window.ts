import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { plate, sheet } from "#kit/panels";
import { texts } from "#kit/text";
import { page } from "#kit/windows";
import { grounds } from "../../arena/arena_parts";
import selectHeroesCell from "../../lineup/select_heroes_cell";
import selectHeroesTopCell from "../../lineup/select_heroes_top_cell";
import { gloopList } from "../../personal/role/personal_role_cell";

/** Where the gloops to choose from begin. */
const SHEET = 440;

const align = (top: number) => [part("Align", { top })];

export default () =>
  page("progress_champion_role_window", "i18n_12785", { ribbon: "green" }, [
    grounds({ y: 360, components: align(0) }, "valley"),
    plate("hint", { y: 494, width: 620, height: 48, components: align(122) }, [
      label("text", "i18n_31580004", texts.brightSmall, { width: 590, height: 32 }),
    ]),
    node("podium", { y: 320, width: 720, height: 220, components: align(206) }, [
      { ...selectHeroesTopCell(), name: "place", scaleX: 1.15, scaleY: 1.15 },
    ]),
    sheet(
      "sheet",
      { width: 720, height: 1280 - SHEET, components: [part("Align", { top: SHEET, bottom: 0 })] },
      [
        gloopList(selectHeroesCell(), { top: 26, bottom: 126 }),
        button("save:but", "green", "i18n_8", {
          ...{ width: 328, height: 92 },
          components: [part("Align", { bottom: 20 })],
        }),
      ],
    ),
  ]);
