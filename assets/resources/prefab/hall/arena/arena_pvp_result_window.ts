/*
 * Builds the pop-up that is shown after a fight: both figures on scenery, their scores on a board
 * with a total below, and two buttons. The window's own title is empty because one of two outcome
 * ribbons takes its place. The right figure has a negative scaleX, which mirrors it against the
 * left one.
 */
import { label, node, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner, type RibbonColor, ribbon } from "#kit/panels";
import { framedScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { popUp } from "#kit/windows";
import { figure } from "./arena_parts";

const WIDTH = 656;
const HEIGHT = 656;
const SCENERY_BOX = { width: 608, height: 270, top: 64 };

/**
 * y is measured from the window's center, so 656 / 2 + 2 = 330 puts the ribbon's center just above
 * the upper edge, at 328. Both outcomes use this place, so showing both would hide one behind the
 * other.
 */
const outcome = (name: string, text: string, color: RibbonColor) =>
  node(name, { y: HEIGHT / 2 + 2, width: 480, height: 92 }, [
    ribbon("ribbon", text, { width: 480, height: 92, size: 50, color }),
  ]);

/**
 * At -170 and 170, the 220 wide labels end 60 from the center, clear of the 64 wide icon between
 * them.
 */
const score = (name: string, x: number) =>
  label(name, "", outlined(44, palette.brightYellow), { x, top: 364, width: 220, height: 60 });

/**
 * The labels in "total" have no position or width of their own, because the row layout places them
 * side by side. The outcomes come last so that they are drawn over the scenery and the panel.
 */
export default () =>
  popUp("arena_pvp_result_window", "", { width: WIDTH, height: HEIGHT }, [
    framedScenery(SCENERY_BOX, [
      figure("own", { x: -164, y: -74, scale: 0.9 }),
      figure("other", { x: 164, y: -74, scaleX: -0.9, scale: 0.9 }),
      label("versus", "i18n_11201", outlined(44, palette.brightYellow), { width: 110, height: 60 }),
      label("own_name", "i18n_31460022", textStyles.bright, { x: -164, y: -104, width: 230, height: 34 }),
      label("other_name:lab", "", textStyles.bright, { x: 164, y: -104, width: 230, height: 34 }),
    ]),
    inner("board", { top: 344, width: 608, height: 150, tone: "peach" }),
    sprite("points", "images/icon/arena", { top: 360, width: 64, height: 64 }),
    score("own_score:lab", -170),
    score("other_score:lab", 170),
    node("total", { top: 436, width: 560, height: 40, components: [rowLayout(10)] }, [
      label("text", "i18n_13952", textStyles.strong),
      label("value:lab", "", textStyles.heading),
    ]),
    button("details:but", "blue", "i18n_524", { x: -148, bottom: 40, width: 260, height: 96 }),
    button("sure:but", "green", "i18n_27", { x: 148, bottom: 40, width: 260, height: 96 }),
    outcome("victory", "i18n_31460008", "green"),
    outcome("defeat", "i18n_31340001", "blue"),
  ]);
