import { label, node, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { templeProgress } from "./progress";
import fragmentCell from "./role_temple_fragment_cell";

const WIDTH = 656;
const INNER_WIDTH = WIDTH - 48;
const LIST_BOX = { top: 194, width: INNER_WIDTH, height: 424 };
const BUTTON_OPTIONS = { bottom: 34, width: 280, height: 96 };
const STAR_WIDTH = 40;

/**
 * The stars that a gloop needs before its fragments can be used: nine, shown as three stars of the third
 * color.
 */
const nineStars = ["star1", "star2", "star3"].map((name) =>
  sprite(name, "images/star/star_3", { width: STAR_WIDTH, height: STAR_WIDTH }),
);

export default () =>
  popUp(
    "role_temple_fragment_window",
    "i18n_15392",
    { width: WIDTH, height: 770, ribbon: "purple", panelName: "windowNode" },
    [
      templeProgress({ top: 62, width: INNER_WIDTH - 30 }),
      label("condition:lab", "i18n_15437", "quiet", { left: 34, top: 130, width: 440, height: 46 }),
      node(
        "stars",
        { right: 30, top: 132, width: 3 * STAR_WIDTH, height: STAR_WIDTH, components: [rowLayout(-2)] },
        nineStars,
      ),
      inner("shelf", { ...LIST_BOX, tone: "violet" }),
      table("list", fragmentCell, {
        top: LIST_BOX.top + 12,
        width: INNER_WIDTH - 16,
        height: LIST_BOX.height - 24,
        values: { spacing: 18 },
      }),
      node("none", { top: LIST_BOX.top, width: INNER_WIDTH, height: LIST_BOX.height, active: false }, [
        sprite("picture", "images/icon/fragment", { y: 30, width: 130, height: 130, opacity: 130 }),
        label("text", "i18n_15394", "quiet", { y: -70, width: INNER_WIDTH - 80, height: 40 }),
      ]),
      button("auto_select:but", "blue", "i18n_12080", { ...BUTTON_OPTIONS, x: -152 }),
      button("inject:but", "green", "i18n_15435", { ...BUTTON_OPTIONS, x: 152, pays: true }),
      button("goto_summon:but", "orange", "i18n_15436", { ...BUTTON_OPTIONS, width: 340, active: false }),
    ],
  );
