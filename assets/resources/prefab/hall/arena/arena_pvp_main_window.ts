/*
 * Builds the arena's main page. The scenery, podium and league plate fill the upper part, and a
 * sheet over the lower part holds the ranking, the player's own row and the buttons. Children are
 * drawn in order, so the wallpaper has to come first and the sheet after the podium that it may
 * overlap.
 */
import { label, node, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { palette } from "#kit/palette";
import { badge, bottomSheet, plate } from "#kit/panels";
import { fightScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { page, wallpaper } from "#kit/windows";
import { gloopList } from "../personal/role/personal_role_cell";
import { podium } from "./arena_parts";
import mainItem from "./arena_pvp_main_item";

/** Distance from the upper edge to the sheet, which covers the lower part of the arena. */
const SHEET_TOP = 510;

/**
 * Shared by the feature buttons so that they stay on one line. They are 90 apart, from -302 to
 * -32, and the challenge button starts at 184 - 159 = 25.
 */
const atBottom = { bottom: 26, pinned: true };
const windowButtons = [
  featureButton("record", "images/icon/battle_report", "i18n_507", { x: -302, ...atBottom, color: "orange" }),
  featureButton("reward", "images/icon/gift", "i18n_31460005", { x: -212, ...atBottom, color: "green" }),
  featureButton("kings", "images/icon/crown", "i18n_31460004", { x: -122, ...atBottom, color: "purple" }),
  featureButton("team", "images/icon/line_up", "i18n_31460003", { x: -32, ...atBottom, color: "blue" }),
];

/**
 * The podium's top is 510 - 318 = 192 and follows the sheet if that is moved. In the sheet, the
 * distances from the bottom depend on each other: the challenge button reaches 24 + 108 = 132, the
 * own row spans 146 to 244, and the list stops at 256. mainItem() is called twice, so the list's
 * template and the own row are separate trees with the same child names. The red point starts
 * hidden.
 */
export default () =>
  page("arena_pvp_main_window", "i18n_532", { background: "images/kit/white", ribbon: "red" }, [
    wallpaper("sand", "images/kit/white", { color: palette.inner }),
    fightScenery({ top: 0, pinned: true }),
    podium({ top: SHEET_TOP - 318, pinned: true }),
    plate("league", { top: 118, pinned: true, width: 430, height: 80, components: [pressable(0.96)] }, [
      sprite("icon", "images/icon/league_1", { x: -170, width: 84, height: 84 }),
      label("name:lab", "", outlined(28), { x: 36, y: 14, width: 300, height: 36 }),
      label("time:lab", "", textStyles.brightTiny, { x: 36, y: -18, width: 300, height: 26 }),
    ]),
    bottomSheet("sheet", { left: 0, right: 0, top: SHEET_TOP }, [
      gloopList("list", mainItem(), { top: 22, bottom: 256 }, 6),
      label("waiting", "i18n_31460006", "quiet", { y: 60, width: 520, height: 40 }),
      node("own", { bottom: 146, pinned: true, width: 688, height: 98 }, [mainItem()]),
      ...windowButtons,
      button("challenge:but", "green", "i18n_513", {
        x: 184,
        bottom: 24,
        pinned: true,
        width: 318,
        height: 108,
        cost: { icon: "images/item/item_11021006", text: "" },
        extra: [badge("redpoint", { x: 146, y: 42, active: false })],
      }),
    ]),
    roundButton("rules:but", "info", { x: 304, top: 26, pinned: true }),
  ]);
