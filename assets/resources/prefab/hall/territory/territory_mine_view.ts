import { DESIGN_SIZE, node } from "#kit/build";
import { fillScreen } from "#kit/windows";
import { mineEntrance } from "../mine/mine_entrance";
import { landPosition, spaceShares } from "./territory_ground";

/** Height of the hall's tab bar, including the selected tab, which extends above the others. */
const TAB_BAR_HEIGHT = 132;
const areaAboveTabBar = {
  ...DESIGN_SIZE,
  height: DESIGN_SIZE.height - TAB_BAR_HEIGHT,
  left: 0,
  right: 0,
  top: 0,
  bottom: TAB_BAR_HEIGHT,
  pinned: true,
};

export default () =>
  node("territory_mine_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    node("territory_view", areaAboveTabBar),
    node("mine_place", areaAboveTabBar, [
      mineEntrance("mine", { x: -272, ...landPosition(326, spaceShares.cottage) }),
    ]),
  ]);
