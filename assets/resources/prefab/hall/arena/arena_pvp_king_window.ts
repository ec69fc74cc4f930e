/*
 * Builds the pop-up with a podium on framed scenery and a list of players below it. The rows come
 * from the main window's item, built narrower to fit this panel. A crown with a text lies over the
 * list's area for when there is nothing to list.
 */
import { label, node, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { framedScenery } from "#kit/scenery";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";
import { podium } from "./arena_parts";
import mainItem from "./arena_pvp_main_item";

const WIDTH = 690;
const HEIGHT = 1100;
const INNER_WIDTH = WIDTH - 48;
const SCENERY_BOX = { width: INNER_WIDTH, height: 378, top: 62 };
/**
 * The height is 1100 - 488 = 612, so the board spans 450 to 1062, starting 10 below the scenery,
 * which ends at 440.
 */
const LIST_SIZE = { width: INNER_WIDTH, height: HEIGHT - 488 };

/**
 * The item is called here, not passed as a function, because it needs a width: 642 - 12 = 630. Its
 * default of 688 would be wider than the list.
 */
export default () =>
  popUp("arena_pvp_king_window", "i18n_510", { width: WIDTH, height: HEIGHT, ribbon: "purple" }, [
    framedScenery(SCENERY_BOX, [
      podium({ y: -38, scale: 0.97 }),
      label("subtitle", "i18n_511", textStyles.bright, { y: 160, width: INNER_WIDTH - 40, height: 36 }),
    ]),
    inner("board", { top: 450, ...LIST_SIZE }),
    table("list", mainItem(INNER_WIDTH - 12), {
      top: 452,
      ...LIST_SIZE,
      height: LIST_SIZE.height - 4,
      values: { spacing: 6 },
    }),
    node("none", { y: -200, width: 500, height: 240 }, [
      sprite("picture", "images/icon/crown", { y: 50, width: 140, height: 140, opacity: 140 }),
      label("text", "i18n_31460017", "quiet", { y: -62, width: 520, height: 72, lineHeight: 32 }),
    ]),
  ]);
