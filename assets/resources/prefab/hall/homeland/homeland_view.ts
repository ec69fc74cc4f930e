import type { NodeData } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { DESIGN_SIZE, KIT_FOLDER, label, nineSlice, node, part, sprite } from "#kit/build";
import { type ButtonColor, pressable } from "#kit/buttons";
import { badge, plate } from "#kit/panels";
import { fill, fillScreen, scrollArea } from "#kit/windows";

const LAND_HEIGHT = 1560;
/** Scale of the background image, which is as high as the design size. */
const BACKGROUND_SCALE = LAND_HEIGHT / 1280;

interface Place {
  x: number;
  y: number;
  icon: string;
  text: string;
  color: ButtonColor;
}

/** A place that the player can visit. `button` is the name of the button that opens it. */
function placeButton(
  name: string,
  button: string,
  { x, y, icon, text, color }: Place,
  extraNodes: NodeData[] = [],
): NodeData {
  return node(name, { x, y, width: 220, height: 200 }, [
    node(button, { width: 220, height: 200, components: [pressable(0.96)] }, [
      sprite("disc", `images/kit/round_${color}`, { top: 0, width: 132, height: 132 }),
      sprite("icon:spr", `images/icon/${icon}`, { top: 8, width: 112, height: 112 }),
      plate("plate", { bottom: 8, width: 200, height: 52 }, [
        label("name:lab", text, "bright", { width: 176, height: 40 }),
      ]),
      badge("redpoint", { right: 38, top: 0, width: 42, height: 42, active: false }),
    ]),
    ...extraNodes,
  ]);
}

/** The amount of the item that is spent at a place, below its name. `homeland_item_view` sets both. */
const itemCount = [
  nineSlice("count", `${KIT_FOLDER}pill`, { y: -118, width: 140, height: 42 }),
  sprite("icon:spr", "", { x: -52, y: -118, width: 46, height: 46 }),
  label("num:lab", "", "brightSmall", { x: 18, y: -118, width: 88, height: 34 }),
];

/** Covers a place that is still locked. `y` is the position of the text that says how to unlock it. */
const lock = (y: number) =>
  node("lock", { width: 220, height: 200, components: [part("InputBlocker")] }, [
    sprite("picture", "images/icon/lock", { x: 48, y: 60, width: 56, height: 56 }),
    node("layout", { y, width: 300, height: 40 }, [
      label("lock_des:lab", "", "brightSmall", { width: 300, height: 34 }),
    ]),
  ]);

/** Parts of the guild's place: its name, the time until the player may join another guild, and the lock. */
const guildSigns = [
  plate("pop_cell", { y: 120, width: 220, height: 40 }, [
    label("guild_name:lab", "", "brightSmall", { width: 200, height: 32 }),
  ]),
  countdown("time", "", { y: 162, labelName: "cd_time:lab" }),
  lock(160),
];

/** Covers the camp while it isn't available. */
const noTerritory = node("lock_view", { width: 220, height: 200, components: [part("InputBlocker")] }, [
  plate("plate", { y: 26, width: 200, height: 60 }, [
    label("soon", "i18n_151", "bright", { width: 176, height: 40 }),
  ]),
]);

const buttons = node("funcs", { width: 720, height: LAND_HEIGHT }, [
  placeButton("territory", "open", { x: 0, y: 416, icon: "territory", text: "i18n_150", color: "green" }, [
    lock(120),
    noTerritory,
  ]),
  placeButton(
    "research",
    "btn",
    { x: -200, y: 90, icon: "research", text: "i18n_19", color: "purple" },
    itemCount,
  ),
  placeButton("mine", "btn", { x: 185, y: -150, icon: "mine", text: "i18n_154", color: "orange" }, itemCount),
  placeButton(
    "guild",
    "open",
    { x: -171, y: -440, icon: "guild", text: "i18n_141", color: "blue" },
    guildSigns,
  ),
]);

const land = node("item", { y: -LAND_HEIGHT / 2, width: 720, height: LAND_HEIGHT }, [
  sprite("picture", "images/background/territory", { width: 720 * BACKGROUND_SCALE, height: LAND_HEIGHT }),
  buttons,
]);

export default () =>
  node("homeland_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    scrollArea("scroll_view", { ...DESIGN_SIZE, length: LAND_HEIGHT, components: [fill()] }, [land]),
  ]);
