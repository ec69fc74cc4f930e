import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { entrance } from "#kit/entrances";
import { palette } from "#kit/palette";
import { plate, sheet } from "#kit/panels";
import { outlined, texts } from "#kit/text";
import { page } from "#kit/windows";
import { grounds } from "../../arena/arena_parts";
import { gloopList } from "../../personal/role/personal_role_cell";
import rankCell from "./run_championship_rank_cell";
import { COLUMN, steps, topPlayer } from "./run_championship_rank_top_player_item";

/** Down to here the course is seen. */
const SHEET = 540;

const doors = [
  entrance("runners", "images/icon/line_up", "i18n_31580002", { x: -302, color: "blue" }),
  entrance("star", "images/icon/crown", "i18n_31580011", { x: -212, color: "purple" }),
  entrance("reward", "images/icon/gift", "i18n_31460005", { x: -122, color: "green" }),
].map((door) => ({ ...door, y: -324, components: [part("Align", { bottom: 26 })] }));

const main = { x: 138, y: -310, width: 400, height: 108, components: [part("Align", { bottom: 24 })] };

export default () =>
  page("run_championship_rank_window", "i18n_811", { background: "images/kit/white", ribbon: "orange" }, [
    sprite("earth", "images/kit/white", {
      width: 720,
      height: 1280,
      color: palette.inner,
      components: [part("Align", { cover: true })],
    }),
    grounds({ y: 360, components: [part("Align", { top: 0 })] }, "grass"),
    node(
      "podium",
      { width: 3 * COLUMN, height: 330, y: 270, components: [part("Align", { top: SHEET - 328 })] },
      steps.map(topPlayer),
    ),
    plate(
      "league",
      {
        y: 484,
        width: 430,
        height: 76,
        components: [part("Button", { pressScale: 0.96 }), part("Align", { top: 116 })],
      },
      [
        sprite("icon", "images/icon/race", { x: -172, width: 76, height: 76 }),
        label("name:lab", "", outlined(28), { x: 36, y: 14, width: 300, height: 36 }),
        label("time:lab", "", texts.brightTiny, { x: 36, y: -17, width: 300, height: 26 }),
      ],
    ),
    sheet(
      "sheet",
      {
        y: -270,
        width: 720,
        height: 740,
        components: [part("Align", { left: 0, right: 0, top: SHEET, bottom: 0 })],
      },
      [
        gloopList(rankCell(), { top: 22, bottom: 256 }, 6),
        node("own", { y: -175, width: 688, height: 98, components: [part("Align", { bottom: 146 })] }, [
          rankCell(),
        ]),
        ...doors,
        button("run:but", "green", "i18n_31580001", { ...main, icon: "images/icon/race" }),
        button("claim:but", "orange", "i18n_68", { ...main, icon: "images/icon/gift", pays: false }),
        node("rest", main, [label("text", "i18n_31580012", texts.heading, { width: 360, height: 60 })]),
      ],
    ),
  ]);
