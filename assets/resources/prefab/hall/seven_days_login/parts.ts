import type { ComponentName } from "#engine/component";
import { type NodeData, Prefab } from "#engine/prefab";
import { DESIGN_SIZE, label, type NodeOptions, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner, plate, ribbon } from "#kit/panels";
import { fillScreen, wallpaper } from "#kit/windows";

const GEMS_IMAGE = "images/hall/seven_days/gems";
const SMALL_SIZE = { width: 212, height: 246 };
const LARGE_SIZE = { width: 664, height: 316 };
const GAP = 14;

/** Animation of the stamp that comes down on a card. */
const stampClip = {
  name: "stamp",
  seconds: 0.35,
  tracks: [
    {
      property: "scale",
      keys: [
        [0, 2.4, "quadIn"],
        [0.25, 0.9, "quadOut"],
        [0.35, 1],
      ],
    },
    {
      property: "opacity",
      keys: [
        [0, 0],
        [0.2, 255],
      ],
    },
  ],
};

/** The mark of a claimed day: static, and animated while it is stamped. */
function stampNodes({ width, height }: typeof SMALL_SIZE, options: NodeOptions): NodeData[] {
  const size = 104;
  return [
    node("act", { width, height, active: false }, [
      nineSlice("veil", "images/kit/row_done", {
        y: 3,
        width: width - 12,
        height: height - 14,
        opacity: 165,
      }),
      sprite("tick", "images/icon/check", { ...options, width: size, height: size }),
    ]),
    sprite("act:ani", "images/icon/check", {
      ...options,
      width: size,
      height: size,
      active: false,
      components: [part("Animation", { clips: [stampClip] })],
    }),
  ];
}

const claimableFrame = ({ width, height }: typeof SMALL_SIZE) =>
  nineSlice("ready", "images/kit/chosen", { width: width + 10, height: height + 10, active: false });

const dayComponents = (component: ComponentName) => [part(component, { diamondSpr: GEMS_IMAGE })];

/** One of the first six days. */
export const dayCell = (name: string, component: ComponentName) =>
  node(name, { ...SMALL_SIZE, components: dayComponents(component) }, [
    card("card", SMALL_SIZE),
    claimableFrame(SMALL_SIZE),
    inner("field", { y: 10, width: 184, height: 138, tone: "sky" }),
    sprite("rays", "images/kit/rays", { y: 10, width: 134, height: 134, opacity: 130 }),
    node("room", { width: 150, height: 124 }),
    skeleton("role", "", { y: -52 }),
    sprite("icon:spr", "", { y: 14, width: 112, height: 104 }, [
      sprite("quality_s", "", { x: -56, y: -46, width: 80, height: 48, active: false }),
    ]),
    ribbon("ribbon", "", { y: 106, width: 164, height: 52, color: "blue", size: 26, labelName: "" }),
    label("title:lab", "", "bright", { y: 109, width: 110, height: 36 }),
    node("layout", SMALL_SIZE, [
      label("num:lab", "", "bright", { y: -42, width: 170, height: 34 }),
      label("iname:lab", "", "strong", { y: -86, width: 186, height: 56 }),
    ]),
    ...stampNodes(SMALL_SIZE, { y: 6 }),
  ]);

/** The seventh day, with the main reward. */
export const seventhDayCell = (name: string, component: ComponentName) =>
  node(name, { ...LARGE_SIZE, components: dayComponents(component) }, [
    card("card", LARGE_SIZE),
    claimableFrame(LARGE_SIZE),
    inner("field", { y: 2, width: LARGE_SIZE.width - 32, height: LARGE_SIZE.height - 40, tone: "violet" }),
    sprite("rays", "images/kit/rays", { x: 130, y: 6, width: 270, height: 270 }),
    sprite("glow", "images/common/glow", { x: 130, y: 6, width: 250, height: 250, opacity: 150 }),
    node("room", { width: 300, height: 226 }),
    skeleton("role", "", { x: 130, y: -104 }),
    sprite("icon:spr", "", { x: 130, y: 20, width: 130, height: 130 }, [
      sprite("icon2:spr", "", { x: -96, y: -46, width: 104, height: 104 }),
      sprite("icon3:spr", "", { x: 96, y: -46, width: 104, height: 104 }),
      sprite("quality_s", "", { x: -310, y: -18, width: 140, height: 84, active: false }),
    ]),
    ribbon("ribbon", "", { x: -180, y: 104, width: 250, height: 72, color: "orange", labelName: "" }),
    label("title:lab", "", "title", { x: -180, y: 108, width: 170, height: 54 }),
    node("layout", LARGE_SIZE, [
      label("iname:lab", "", "heading", { x: -180, y: -64, width: 250, height: 80 }),
      label("num:lab", "", "title", { x: 130, y: -102, width: 200, height: 50 }),
    ]),
    ...stampNodes(LARGE_SIZE, { x: 130 }),
  ]);

/** A full-screen page with the rewards of seven days. */
export function sevenDaysWindow(
  name: ComponentName,
  title: string,
  day: NodeData,
  seventhDay: NodeData,
  extraNodes: NodeData[] = [],
) {
  const values = { itemPre: new Prefab(day), itemBigPre: new Prefab(seventhDay) };
  return node(name, { ...DESIGN_SIZE, components: [fillScreen(), part(name, values)] }, [
    wallpaper("background", "images/background/hall"),
    ribbon("ribbon", title, { y: 568, width: 520, height: 92 }),
    plate("plate", { y: 496, width: 520, height: 46 }, [
      label("text:lab", "i18n_367", "bright", { width: 490, height: 38 }),
    ]),
    node("item_cont", {
      y: 22,
      width: LARGE_SIZE.width + 8,
      height: 2 * (SMALL_SIZE.height + GAP) + LARGE_SIZE.height,
      components: [part("Layout", { type: "row", wraps: true, spacing: GAP, alignX: "center" })],
    }),
    ...extraNodes,
    button("btn_close", "green", "i18n_27", { y: -560, width: 300, height: 92 }),
  ]);
}
