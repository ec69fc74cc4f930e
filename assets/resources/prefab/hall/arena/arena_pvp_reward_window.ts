/*
 * Builds the pop-up with a league's rewards. The upper part shows one league between a back and a
 * next button, with a green tag under its name. Three tabs follow, and below them a list of reward
 * rows whose width sets that of the board.
 */
import { label, nineSlice, node, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { popUp, table, tabs } from "#kit/windows";
import rewardItem, { ROW_SIZE } from "./arena_reward_item";

const WIDTH = 676;
const HEIGHT = 1010;
/**
 * This height is a base that both users enlarge: the board adds 20 and spans 302 to 962, while the
 * table adds 12 and spans 306 to 958, which leaves 4 at both ends.
 */
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: 640 };

/**
 * In the board's and table's options, the height has to stay after the spread of LIST_SIZE, or the
 * base height would replace it.
 */
export default () =>
  popUp("arena_pvp_reward_window", "i18n_31460005", { width: WIDTH, height: HEIGHT, ribbon: "green" }, [
    node("league", { top: 64, width: 600, height: 150 }, [
      sprite("icon", "images/icon/league_1", { x: -106, width: 128, height: 128 }),
      label("name:lab", "", textStyles.heading, { x: 80, y: 16, width: 240, height: 44 }),
      nineSlice("own", "images/kit/fill_green", { x: 80, y: -28, width: 180, height: 34 }, [
        label("text", "i18n_31460024", outlined(20), { width: 166, height: 28 }),
      ]),
      roundButton("back:but", "back", { x: -264 }),
      roundButton("next:but", "next", { x: 264 }),
    ]),
    tabs("tabs", ["i18n_189", "i18n_762", "i18n_31460004"], { top: 226, tabWidth: 196 }),
    inner("board", { top: 302, ...LIST_SIZE, height: LIST_SIZE.height + 20 }),
    table("list", rewardItem, {
      top: 306,
      ...LIST_SIZE,
      height: LIST_SIZE.height + 12,
      values: { spacing: 8 },
    }),
    node("none", { y: -130, width: 520, height: 220 }, [
      sprite("picture", "images/icon/league_6", { y: 44, width: 140, height: 140 }),
      label("text", "i18n_31460025", "quiet", { y: -62, width: 520, height: 40 }),
    ]),
  ]);
