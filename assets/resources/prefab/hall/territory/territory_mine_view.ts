import { node, part } from "#kit/build";
import { fillScreen } from "#kit/windows";
import { mineEntrance } from "../mine/mine_entrance";

/** The hall's bar, with the tab that stands out of it. */
const BAR = 132;

export default () =>
  node("territory_mine_view", { width: 720, height: 1280, components: [fillScreen()] }, [
    node("territory_view", {
      y: BAR / 2,
      width: 720,
      height: 1280 - BAR,
      components: [part("Align", { left: 0, right: 0, top: 0, bottom: BAR })],
    }),
    node(
      "mine_place",
      { x: 296, y: 330, width: 124, height: 130, components: [part("Align", { top: 244 })] },
      [mineEntrance("mine", { scale: 0.62 })],
    ),
  ]);
