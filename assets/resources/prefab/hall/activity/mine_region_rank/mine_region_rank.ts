/*
 * Builds a full-screen ranking: a mine scene with counts and milestones at the top, a sheet with
 * the list below it, and buttons in front. Children that come later are drawn over earlier ones,
 * so the order in the default export matters. The milestone row isn't placed here: it goes to the
 * root component as `stripPrefab`, while `pro_1` and `pro_2` are empty nodes of the same size, 330
 * by 150.
 */
import { Prefab } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { bottomSheet, plate, ribbon } from "#kit/panels";
import { fightScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { fill, fillScreen, wallpaper } from "#kit/windows";
import { gloopList } from "../../personal/role/personal_role_cell";
import strip from "./mine_region_pro";
import cell from "./mine_region_rank_cell";

/**
 * The scene ends and the sheet begins here. The list starts 24 lower, at 494, so all three move
 * together.
 */
const SHEET_TOP = 470;
/**
 * Room below the list for the footer, whose groups reach up to 130 (20 + 110).
 */
const FOOTER_HEIGHT = 150;

/** Icon that shows whether a milestone is for all players together or for this player alone. */
const iconNode = (name: string, image: string, x: number) =>
  sprite(name, `images/${image}`, { x: x - 82, top: 326, width: 64, height: 64 });

/** Plate behind today's numbers of mined blocks: that of all players together, and that of this player. */
const countsPlate = plate("today", { top: 190, width: 560, height: 56 }, []);
/**
 * The children have no x because the row layout places them. The empty `gap` node keeps the two
 * pairs of icon and number apart.
 */
const counts = node("layout", { top: 190, width: 560, height: 56, components: [rowLayout(14)] }, [
  sprite("all", "images/icon/neighbors", { width: 46, height: 46 }),
  label("value0", "0", outlined(28)),
  node("gap", { width: 60, height: 10 }),
  sprite("own", "images/item/item_11070001", { width: 46, height: 46 }),
  label("value1", "0", outlined(28)),
]);

/**
 * A milestone's icon sits above its bar: the icon ends at 390 (326 + 64), and the bar begins at
 * 393 inside a row that starts at 290.
 */
const top = node("top", { top: 0, pinned: true, width: 720, height: SHEET_TOP }, [
  fightScenery({ y: 20 }, "mine"),
  ribbon("ribbon", "i18n_26000030", { top: 20, width: 420, color: "orange" }),
  countdown("clock", "", { top: 122, width: 220, labelName: "none" }),
  label("LeftTime", "", outlined(24), { x: 18, top: 126, width: 160, height: 34 }),
  countsPlate,
  counts,
  node("pro_1", { x: -176, top: 290, width: 330, height: 150 }),
  node("pro_2", { x: 176, top: 290, width: 330, height: 150 }),
  iconNode("nation", "icon/neighbors", -176),
  iconNode("own", "item/item_11070001", 176),
]);

const atBottom = { bottom: 20, pinned: true };

/**
 * The tag is centered at y 52, the button's upper edge (104 / 2), so half of it sticks out. Its
 * icon and number start empty.
 */
const shareButton = node("share", { width: 104, height: 104, components: [pressable()] }, [
  sprite("disc", "images/kit/round_yellow", { width: 88, height: 88 }),
  sprite("icon", "images/icon/share", { y: 2, width: 58, height: 58 }),
  node("tips", { y: 52, width: 96, height: 36 }, [
    sprite("tag", "images/kit/level_tag", { mode: "sliced", width: 96, height: 36 }),
    node("item", { width: 96, height: 36 }, [
      sprite("icon", "", { x: -24, width: 34, height: 34 }),
      label("num", "", outlined(20), { x: 16, y: 1, width: 50, height: 28 }),
    ]),
  ]),
]);

/**
 * Fills the whole screen, so that the back button can be pinned to the top and the rest to the
 * bottom. The row on the right needs 528 (88 + 104 + 300 and two gaps of 18) of its 540.
 */
const bottom = node("btm", { ...DESIGN_SIZE, components: [fill()] }, [
  roundButton("btn_close", "back", { x: -304, top: 26, pinned: true }),
  node("Layout-txt", { x: -262, ...atBottom, width: 160, height: 110 }, [
    sprite("home", "images/icon/hall", { y: 22, width: 62, height: 62 }),
    label("myRegion", "", textStyles.strong, { y: -32, width: 160, height: 36 }),
  ]),
  node("Layout", { x: 80, ...atBottom, width: 540, height: 110, components: [rowLayout(18)] }, [
    roundButton("location", "blue", { width: 88, icon: "images/icon/target" }),
    shareButton,
    button("goto", "green", "i18n_154", { width: 300, height: 104, icon: "images/icon/mine" }),
  ]),
]);

/**
 * The row and the list cell are built anew on each call, but `top` and `bottom` are created once,
 * when the module loads.
 */
export default () =>
  node(
    "mine_region_rank",
    {
      ...DESIGN_SIZE,
      components: [fillScreen(), part("mine_region_rank", { stripPrefab: new Prefab(strip()) })],
    },
    [
      wallpaper("background", "images/kit/white", { color: palette.inner }),
      top,
      bottomSheet("board", { top: SHEET_TOP }),
      gloopList("common_table_view", cell(), { top: SHEET_TOP + 24, bottom: FOOTER_HEIGHT }, 6),
      bottom,
    ],
  );
