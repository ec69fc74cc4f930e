import { type NodeData, ref } from "#engine/prefab";
import { label, type NodeOptions, node, part, sliced, sprite } from "#kit/build";
import { type ButtonColor, pressable } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, plate } from "#kit/panels";
import { flat, outlined, texts } from "#kit/text";

const KIT = "images/kit/";
export const DISHES = [1, 2, 3].map((type) => `images/farm/dish_${type}`);
export const FARMER = "animation/farm/Hero_nongfu";

/** A way on: its picture on a disc, its name below. The node itself is the button. */
export const door = (
  name: string,
  icon: string,
  text: string,
  { color = "blue", ...options }: NodeOptions & { color?: ButtonColor } = {},
) =>
  node(name, { width: 116, height: 92, ...options, components: [pressable(0.94)] }, [
    sprite("disc", `${KIT}round_${color}`, { y: 8, width: 72, height: 72 }),
    sprite("icon", `images/icon/${icon}`, { y: 12, width: 60, height: 60 }),
    label("name:lab", text, outlined(22), { y: -32, width: 116, height: 28 }),
    badge("redpoint", { x: 32, y: 32, width: 32, height: 32, active: false }),
  ]);

/** A small board of the column at the left: what the player has under way elsewhere. */
export const errand = (name: string, children: NodeData[]) =>
  sliced(
    name,
    `${KIT}card`,
    { width: 212, height: 82, active: false, components: [pressable(0.96)] },
    children,
  );

const dish = (path: string, place: number) =>
  sprite(`type_${place + 1}`, path, { width: 74, height: 54, active: false });

/** A size of barbecue: the one that the player waits for, or the chance to find one. */
export const bbqSlot = errand("bbq_state", [
  sliced("rec_bg", `${KIT}chosen`, { width: 218, height: 88, active: false }),
  node("types", { left: 10, width: 74, height: 54 }, DISHES.map(dish)),
  label("bbq_name", "", flat(17, palette.quiet), { x: 38, y: 17, width: 118, height: 38, lineHeight: 18 }),
  label("bbq_time", "", texts.strong, { x: 38, y: -17, width: 118, height: 30 }),
  sprite("rec_search", "images/icon/search", { left: 50, bottom: 2, width: 38, height: 38, active: false }),
  badge("redpoint", { right: -6, top: -6, width: 32, height: 32, active: false }),
]);

/** What the player does on another farm. */
export const farmErrand = errand("farm_state", [
  sprite("icon:spr", "images/icon/farm", { left: 18, width: 54, height: 54 }),
  label("name:lab", "", flat(17, palette.quiet), { x: 38, y: 17, width: 118, height: 38, lineHeight: 18 }),
  label("time:lab", "", texts.strong, { x: 38, y: -17, width: 118, height: 30 }),
]);

/** Over a part of the land that is still closed. */
export const closedPart = (name: string, icon: string, text: string, place: NodeOptions) =>
  node(name, { width: 260, height: 110, ...place, active: false }, [
    plate("lock:but", { width: 240, height: 92, components: [pressable(0.96)] }, [
      sprite("icon", icon, { left: 16, width: 62, height: 62 }),
      sprite("lock", "images/icon/lock", { left: 50, bottom: 8, width: 38, height: 38 }),
      label("name:lab", text, texts.bright, { x: 42, width: 132, height: 38 }),
    ]),
  ]);

/** One of the lands next door, left or right. */
export const nextDoor = (name: string, x: number) =>
  node(name, { x, width: 104, height: 118 }, [
    sprite("board", `${KIT}round_yellow`, { width: 100, height: 100 }),
    node("icon", { width: 84, height: 84, scale: 0.9 }),
    node("types", { y: -38, width: 60, height: 44 }, DISHES.map(dish)),
    sprite("arrow", `images/icon/arrow_${name}`, {
      x: name === "left" ? -50 : 50,
      width: 40,
      height: 40,
    }),
    node("btn", { width: 112, height: 118, components: [part("Button", { pressScale: 1, face: ref("") })] }),
  ]);

/** Starts a fight for a land; its cost, in energy, stands below its name. */
export const fightButton = (name: string, options: NodeOptions & { width: number; height: number }) =>
  sliced(
    name,
    `${KIT}button_green`,
    {
      ...options,
      components: [
        part("Button", {
          looks: { up: `${KIT}button_green`, down: `${KIT}button_green_down`, off: `${KIT}button_grey` },
          face: ref("layout"),
          pressDrop: 5,
        }),
      ],
    },
    [
      node("layout", { y: 5, width: options.width, height: options.height - 10, components: [inColumn()] }, [
        label("btn_name:lab", "i18n_452", outlined(36), { width: options.width - 40, height: 46 }),
        node("bg", { width: 130, height: 36 }, [
          sprite("cost_icon:spr", "images/icon/meat", { x: -30, width: 40, height: 40 }),
          label("cost_num:lab", "", outlined(26), { x: 20, width: 70, height: 34 }),
        ]),
      ]),
    ],
  );

const inColumn = () => part("Layout", { type: "column", spacing: 0 });
