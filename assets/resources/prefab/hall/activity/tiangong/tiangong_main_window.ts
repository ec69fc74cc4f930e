import { countdown } from "#kit/bars";
import { DESIGN_SIZE, node, skeleton } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { badge, bottomSheet, ribbon } from "#kit/panels";
import { fill, fillScreen } from "#kit/windows";
import { gloopList } from "../../personal/role/personal_role_cell";
import { BORROWED_GLOOP, palaceBackground } from "./tiangong_parts";
import rewardCell from "./tiangong_reward_cell";

/** Distance from the top of the screen to the sheet. The palace is visible above it. */
const SHEET_TOP = 430;

export default () =>
  node("tiangong_main_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    palaceBackground(),
    node("top", { top: 0, pinned: true, width: 720, height: SHEET_TOP }, [
      node("role", { y: -190, width: 140, height: 130, anchorY: 0, scale: 1.15 }, [
        skeleton("role_spine", BORROWED_GLOOP, { animation: "stand" }),
      ]),
      ribbon("top_titlebg", "i18n_5358", { top: 16, width: 440, color: "blue", labelName: "topTitile:lab" }),
      countdown("left", "", { top: 104, width: 250, labelName: "LeftTime:lab" }),
      roundButton("help_btn", "info", { x: 304, top: 24 }),
    ]),
    bottomSheet("content_node", { left: 0, right: 0, top: SHEET_TOP }, [
      node(
        "PageView1",
        { width: DESIGN_SIZE.width, height: DESIGN_SIZE.height - SHEET_TOP, components: [fill()] },
        [gloopList("common_table_view", rewardCell(), { top: 24, bottom: 154 }, 10)],
      ),
    ]),
    node("btm", { ...DESIGN_SIZE, components: [fill()] }, [
      roundButton("close:but", "back", { x: -304, top: 26, pinned: true }),
      button("lineup:but", "blue", "i18n_4", {
        x: -176,
        bottom: 24,
        pinned: true,
        width: 300,
        height: 108,
        icon: "images/icon/line_up",
      }),
      button("enter:but", "green", "i18n_339", {
        x: 160,
        bottom: 24,
        pinned: true,
        width: 330,
        height: 108,
        cost: {
          icon: "images/item/item_11021007",
          text: "",
          iconName: "cost_icon:spr",
          labelName: "count:lab",
        },
        extra: [badge("redpoint", { x: 152, y: 42, active: false })],
      }),
    ]),
  ]);
