/*
 * Builds the pop-up in which an opponent is picked. The scenery at the top sets the player's
 * figure against the other one, the list below is made of challenge rows, and a button with a cost
 * closes the layout at the bottom. The "none" node lies over the list's area, so it suits an empty
 * list.
 */
import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { iconWithNumber } from "#kit/rows";
import { framedScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";
import { figure } from "./arena_parts";
import challengeItem, { ROW_SIZE } from "./arena_pvp_challenge_item";

const WIDTH = 676;
const HEIGHT = 1090;
/**
 * 612 + 12 gives a width of 624, which leaves 26 on both sides of the panel. The box ends at 62 +
 * 252 = 314, 10 above the board.
 */
const SCENERY_BOX = { width: ROW_SIZE.width + 12, height: 252, top: 62 };
/**
 * The board spans 324 to 934 from the top, and the refresh button begins at 1090 - 34 - 100 = 956,
 * so the list can grow by less than 22 before they touch.
 */
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: 610 };

/**
 * Takes the x of the figure and moves the icon 62 to its left, so -168 gives -230 and 168 gives
 * 106.
 */
const power = (name: string, x: number) =>
  iconWithNumber(name, "weapon", outlined(24), { x: x - 62, y: -106, width: 150, size: 30 });

export default () =>
  popUp("arena_pvp_challenge_window", "i18n_513", { width: WIDTH, height: HEIGHT }, [
    framedScenery(SCENERY_BOX, [
      figure("own", { x: -168, y: -50, scale: 0.9 }),
      figure("other", { x: 168, y: -50, scaleX: -0.9, scale: 0.9 }),
      label("versus", "i18n_11201", outlined(54, palette.brightYellow), { y: 10, width: 140, height: 70 }),
      label("own_name", "i18n_31460022", textStyles.bright, { x: -168, y: -74, width: 220, height: 34 }),
      label("other_name:lab", "", textStyles.bright, { x: 168, y: -74, width: 220, height: 34 }),
      ...power("own_fp:lab", -168),
      ...power("other_fp:lab", 168),
    ]),
    inner("board", { top: 324, width: LIST_SIZE.width, height: LIST_SIZE.height }),
    table("list", challengeItem, {
      top: 326,
      ...LIST_SIZE,
      height: LIST_SIZE.height - 4,
      values: { spacing: 8 },
    }),
    node("none", { y: -90, width: 400, height: 200 }, [
      sprite("picture", "images/icon/arena", { y: 36, width: 130, height: 130, opacity: 130 }),
      label("text", "i18n_514", "quiet", { y: -60, width: 420, height: 40 }),
    ]),
    button("refresh:but", "blue", "i18n_512", {
      bottom: 34,
      width: 300,
      height: 100,
      cost: { icon: "images/item/item_11011001", text: "" },
    }),
  ]);
