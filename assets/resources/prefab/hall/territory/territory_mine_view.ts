import { node, SCREEN } from "#kit/build";
import { fillScreen } from "#kit/windows";
import { mineEntrance } from "../mine/mine_entrance";
import { shares, stands } from "./territory_ground";

/** Height of the hall's bar, with the tab that extends above it. */
const BAR = 132;
const overBar = {
  ...SCREEN,
  height: SCREEN.height - BAR,
  left: 0,
  right: 0,
  top: 0,
  bottom: BAR,
  stays: true,
};

export default () =>
  node("territory_mine_view", { ...SCREEN, components: [fillScreen()] }, [
    node("territory_view", overBar),
    node("mine_place", overBar, [mineEntrance("mine", { x: -272, ...stands(326, shares.cottage) })]),
  ]);
