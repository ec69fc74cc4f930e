import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";
import { fill, rays, table } from "#kit/windows";
import { CURRENCY_ROW_HEIGHT, layer, TAB_BAR_HEIGHT } from "../page_size";

const ICON_SIZE = { width: 112, height: TAB_BAR_HEIGHT };
const STRIP_SIZE = { width: 628, height: TAB_BAR_HEIGHT + 14 };

const partIcon = node("celebration_theme_icon_item", { ...ICON_SIZE, components: [pressable()] }, [
  nineSlice("selected", "images/kit/bottom_tab", {
    bottom: 0,
    width: ICON_SIZE.width,
    height: TAB_BAR_HEIGHT + 8,
    active: false,
  }),
  sprite("icon", "", { top: 12, width: 82, height: 82 }),
  label("title:lab", "", outlined(20), {
    bottom: 8,
    width: ICON_SIZE.width - 10,
    height: 44,
    lineHeight: 21,
    alignY: "middle",
  }),
  badge("redpoint", { right: 4, top: 6, width: 34, height: 34, active: false }),
]);

/** A decoration that hangs from the upper edge, on screens of any height. */
const hanging = (
  name: string,
  imageName: string,
  x: number,
  top: number,
  size: { width: number; height: number },
) => sprite(name, `images/event/${imageName}`, { x, ...size, top, pinned: true });

const LANTERN_SIZE = { width: 74, height: 104 };

const sky: NodeData[] = [
  sprite("sky", "images/kit/white", { ...DESIGN_SIZE, color: palette.blue, components: [fill()] }),
  rays(260),
  hanging("lantern1", "lantern", -318, -18, LANTERN_SIZE),
  hanging("lantern2", "lantern", -244, -44, LANTERN_SIZE),
  hanging("lantern3", "lantern", 236, -44, LANTERN_SIZE),
];

const bottom = node("bottom", { bottom: 0, pinned: true, width: 720, height: TAB_BAR_HEIGHT }, [
  roundButton("btn_close", "close", { right: 10 }),
  button("shop", "orange", "i18n_388", {
    right: 12,
    top: -CURRENCY_ROW_HEIGHT + 4,
    width: 168,
    height: 70,
    icon: "images/icon/shop",
    pays: false,
    active: false,
  }),
]);

export default () =>
  layer("theme_guoqing", [
    ...sky,
    ribbon("ribbon", "i18n_26000046", { top: 16, pinned: true, width: 420, color: "red" }),
    nineSlice("bar", "images/kit/bottom_bar", {
      left: 0,
      right: 0,
      bottom: 0,
      pinned: true,
      width: 720,
      height: TAB_BAR_HEIGHT,
    }),
    table("icon_table_view", partIcon, {
      x: (STRIP_SIZE.width - 720) / 2,
      ...STRIP_SIZE,
      bottom: 0,
      pinned: true,
      horizontal: true,
      values: { spacing: 2 },
    }),
    bottom,
  ]);
