import { type NodeData, ref } from "#engine/prefab";
import { KIT_FOLDER, label, type NodeOptions, nineSlice, node, part, sprite } from "#kit/build";
import { type ButtonColor, pressable } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, card } from "#kit/panels";
import { flat, outlined, textStyles } from "#kit/text";

export const DISH_IMAGES = [1, 2, 3].map((type) => `images/farm/dish_${type}`);
export const FARMER_PATH = "animation/farm/Hero_nongfu";

/**
 * A button that opens a feature: an icon on a disc, with its name below. Taps are handled by the node itself.
 */
export const landButton = (
  name: string,
  icon: string,
  text: string,
  { color = "blue", ...options }: NodeOptions & { color?: ButtonColor } = {},
) =>
  node(name, { width: 116, height: 92, ...options, components: [pressable()] }, [
    sprite("disc", `${KIT_FOLDER}round_${color}`, { y: 8, width: 72, height: 72 }),
    sprite("icon", `images/icon/${icon}`, { y: 12, width: 60, height: 60 }),
    label("name:lab", text, outlined(22), { y: -32, width: 116, height: 28 }),
    badge("redpoint", { x: 32, y: 32, width: 32, height: 32, active: false }),
  ]);

/** A button in the camp: a building, with its name below. Taps are handled by the node itself. */
export const buildingButton = (name: string, image: string, text: string) =>
  node(name, { width: 132, height: 112, components: [pressable()] }, [
    sprite("picture", `images/territory/${image}`, { y: 10, scale: 0.78 }),
    label("name:lab", text, outlined(22), { y: -42, width: 132, height: 28 }),
    badge("redpoint", { x: 40, y: 42, width: 32, height: 32, active: false }),
  ]);

export const BBQ_SLOT_SIZE = { width: 226, height: 82 };
export const ERRAND_SIZE = { width: 226, height: 50 };

const dish = (path: string, index: number) =>
  sprite(`type_${index + 1}`, path, { width: 74, height: 54, active: false });

/**
 * A cell for one size of barbecue. Shows the barbecue that the player is waiting for, or offers to search for
 * one.
 */
export const bbqSlot = card("bbq_state", { ...BBQ_SLOT_SIZE, active: false, components: [pressable(0.96)] }, [
  nineSlice("rec_bg", `${KIT_FOLDER}chosen`, { width: 232, height: 88, active: false }),
  node("types", { left: 10, width: 74, height: 54 }, DISH_IMAGES.map(dish)),
  label("bbq_name", "", flat(18, palette.quiet), { x: 34, y: 17, width: 108, height: 38, lineHeight: 18 }),
  label("bbq_time", "", textStyles.strong, { x: 38, y: -17, width: 122, height: 30 }),
  sprite("rec_search", "images/icon/search", {
    left: 50,
    bottom: 2,
    width: 38,
    height: 38,
    active: false,
  }),
  badge("redpoint", { right: -4, top: -8, width: 32, height: 32, active: false }),
]);

/** What the player is doing on another farm. */
export const farmErrand = nineSlice(
  "farm_state",
  `${KIT_FOLDER}pill`,
  { ...ERRAND_SIZE, active: false, components: [pressable(0.96)] },
  [
    sprite("icon:spr", "images/icon/farm", { left: 12, width: 40, height: 40 }),
    label("name:lab", "", textStyles.brightTiny, { x: 22, y: 11, width: 138, height: 24 }),
    label("time:lab", "", textStyles.brightSmall, { x: 22, y: -10, width: 138, height: 26 }),
  ],
);

/** A locked part of the camp. A sign among wild plants shows what could be here. */
export const lockedPart = (
  name: string,
  icon: string,
  text: string,
  { x, y, components }: NodeOptions,
  wilds: NodeData[] = [],
) =>
  node(name, { x, y, width: 260, height: 190, components, active: false }, [
    ...wilds,
    node("lock:but", { y: 30, width: 208, height: 128, components: [pressable(0.96)] }, [
      sprite("sign", "images/territory/sign"),
      sprite("icon", icon, { x: -62, y: 16, width: 60, height: 60 }),
      sprite("lock", "images/icon/lock", { x: -40, y: -4, width: 36, height: 36 }),
      label("name:lab", text, textStyles.bright, { x: 30, y: 14, width: 112, height: 38 }),
    ]),
  ]);

/** One of the neighboring camps, left or right. */
export const neighborButton = (name: string, x: number) =>
  node(name, { x, width: 104, height: 118 }, [
    sprite("board", `${KIT_FOLDER}round_yellow`, { width: 100, height: 100 }),
    node("icon", { width: 84, height: 84, scale: 0.9 }),
    node("types", { y: -38, width: 60, height: 44 }, DISH_IMAGES.map(dish)),
    sprite("arrow", `images/icon/arrow_${name}`, {
      x: name === "left" ? -50 : 50,
      width: 40,
      height: 40,
    }),
    node("btn", { width: 112, height: 118, components: [part("Button", { pressScale: 1, face: ref("") })] }),
  ]);

/** A button that starts a fight in a camp. The fight's cost in energy is below its text. */
export const fightButton = (name: string, options: NodeOptions & { width: number; height: number }) =>
  nineSlice(
    name,
    `${KIT_FOLDER}button_green`,
    {
      ...options,
      components: [
        part("Button", {
          looks: {
            up: `${KIT_FOLDER}button_green`,
            down: `${KIT_FOLDER}button_green_down`,
            off: `${KIT_FOLDER}button_grey`,
          },
          face: ref("layout"),
          pressDrop: 5,
          pays: true,
        }),
      ],
    },
    [
      node(
        "layout",
        { y: 5, width: options.width, height: options.height - 10, components: [columnLayout()] },
        [
          label("btn_name:lab", "i18n_452", outlined(36), { width: options.width - 40, height: 46 }),
          node("bg", { width: 130, height: 36 }, [
            sprite("cost_icon:spr", "images/icon/meat", { x: -30, width: 40, height: 40 }),
            label("cost_num:lab", "", outlined(26), { x: 20, width: 70, height: 34 }),
          ]),
        ],
      ),
    ],
  );

const columnLayout = () => part("Layout", { type: "column", spacing: 0 });
