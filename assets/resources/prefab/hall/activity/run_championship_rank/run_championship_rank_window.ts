/*
 * Builds the championship's main page: the best three players stand on the podium above a sheet
 * that holds the ranking, the player's own row and the buttons. It uses the same steps and row as
 * the other championship screens, but arranges them itself instead of through `podiumScreen`.
 */
import { label, node, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { palette } from "#kit/palette";
import { bottomSheet, plate } from "#kit/panels";
import { fightScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { page, wallpaper } from "#kit/windows";
import { gloopList } from "../../personal/role/personal_role_cell";
import rankCell from "./run_championship_rank_cell";
import { COLUMN_WIDTH, podiumSteps, topPlayer } from "./run_championship_rank_top_player_item";

/** Distance from the top of the screen to the sheet. The podium is visible above it. */
const SHEET_TOP = 540;

const atBottom = { bottom: 26, pinned: true };
/**
 * Centers are 90 apart, from -302 to -122, to the left of the main button, which begins at -62
 * (138 - 200).
 */
const featureButtons = [
  featureButton("runners", "images/icon/line_up", "i18n_31580002", { x: -302, ...atBottom, color: "blue" }),
  featureButton("star", "images/icon/crown", "i18n_31580011", { x: -212, ...atBottom, color: "purple" }),
  featureButton("reward", "images/icon/gift", "i18n_31460005", { x: -122, ...atBottom, color: "green" }),
];

/**
 * Shared by `run:but`, `claim:but` and `rest`, which lie on top of each other. All three start
 * active, so the code that shows the page has to pick one.
 */
const mainButtonArea = { x: 138, bottom: 24, pinned: true, width: 400, height: 108 };

/**
 * The podium reaches from 212 to 542, 2 below the sheet's upper edge. The sheet comes later and
 * covers that strip, so no gap shows. On the sheet, the list stops 256 above the bottom, the own
 * row spans 146 to 244, and the main button ends at 132.
 */
export default () =>
  page("run_championship_rank_window", "i18n_811", { background: "images/kit/white", ribbon: "orange" }, [
    wallpaper("earth", "images/kit/white", { color: palette.inner }),
    fightScenery({ top: 0, pinned: true }, "grass"),
    node(
      "podium",
      { top: SHEET_TOP - 328, pinned: true, width: 3 * COLUMN_WIDTH, height: 330 },
      podiumSteps.map(topPlayer),
    ),
    plate("league", { top: 116, pinned: true, width: 430, height: 76, components: [pressable(0.96)] }, [
      sprite("icon", "images/icon/race", { x: -172, width: 76, height: 76 }),
      label("name:lab", "", outlined(28), { x: 36, y: 14, width: 300, height: 36 }),
      label("time:lab", "", textStyles.brightTiny, { x: 36, y: -17, width: 300, height: 26 }),
    ]),
    bottomSheet("sheet", { left: 0, right: 0, top: SHEET_TOP }, [
      gloopList("list", rankCell(), { top: 22, bottom: 256 }, 6),
      node("own", { bottom: 146, pinned: true, width: 688, height: 98 }, [rankCell()]),
      ...featureButtons,
      button("run:but", "green", "i18n_31580001", { ...mainButtonArea, icon: "images/icon/race" }),
      button("claim:but", "orange", "i18n_68", { ...mainButtonArea, icon: "images/icon/gift", pays: false }),
      node("rest", mainButtonArea, [
        label("text", "i18n_31580012", textStyles.heading, { width: 360, height: 60 }),
      ]),
    ]),
  ]);
