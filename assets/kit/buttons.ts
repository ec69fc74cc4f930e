import type { NodeData } from "#engine/prefab";
import { ref } from "#engine/prefab";
import { KIT_FOLDER, label, type NodeOptions, nineSlice, node, part, sprite } from "./build";
import { badge, row } from "./panels";
import { outlined, textStyles } from "./text";

/**
 * Green does something, blue shows something, orange costs something, red fights, declines or deletes
 * something, and grey isn't available yet. Yellow and purple set special buttons apart.
 */
export type ButtonColor = "green" | "blue" | "orange" | "grey" | "red" | "yellow" | "purple";

export interface ButtonOptions extends NodeOptions {
  /** Font size; by default two fifths of the height. */
  size?: number;
  /** Maximum number of lines. */
  lines?: number;
  /** Path of an image before the text. */
  icon?: string;
  iconName?: string;
  labelName?: string;
  /** A second line, with the price. */
  cost?: { icon: string; text: string; iconName?: string; labelName?: string };
  /**
   * Whether a tap costs something: see `Button`. This is the default for orange buttons and those with a
   * price. Set it to false if they only open another screen, and to true for ads and final confirmations.
   */
  pays?: boolean;
  /** Further nodes that move with the button's face. */
  extra?: NodeData[];
  /** Further nodes that stay in place when the face moves down, such as badges. */
  fixed?: NodeData[];
}

/**
 * Height of the face's center above the button's center, because the button's lower border is visible below
 * the face.
 */
const FACE_OFFSET_Y = 4.5;
/** How much narrower than the button its content is, to stay clear of the border. */
const PADDING = 44;

/** A button with a text. Everything that moves down when it is pressed is in its child "face". */
export function button(
  name: string,
  color: ButtonColor,
  text: string,
  options: ButtonOptions = {},
): NodeData {
  const {
    width = 240,
    height = 84,
    size = Math.round(height * 0.4),
    lines = 1,
    icon,
    cost,
    pays = color === "orange" || cost !== undefined,
    extra = [],
    fixed = [],
    ...rest
  } = options;
  const { iconName = "icon:spr", labelName = "label:lab", components = [], ...nodeOptions } = rest;
  const face: NodeData[] = [];
  const iconSize = Math.round(height * 0.5);
  const textY = cost ? size * 0.45 : 0;
  if (icon !== undefined && text === "")
    face.push(sprite(iconName, icon, { width: iconSize, height: iconSize }));
  else if (icon !== undefined)
    face.push(
      node("line", { y: textY, width: width - PADDING, height: size * 1.3, components: [rowLayout()] }, [
        sprite(iconName, icon, { width: iconSize, height: iconSize }),
        label(labelName, text, outlined(size)),
      ]),
    );
  else if (text !== "" || labelName !== "label:lab")
    face.push(
      label(labelName, text, outlined(size), {
        y: textY,
        width: width - PADDING,
        height: size * 1.3 * lines,
      }),
    );
  if (cost) face.push(costLine(cost, width - PADDING, Math.round(size * 0.76), -size * 0.62));
  return nineSlice(
    name,
    `${KIT_FOLDER}button_${color}`,
    {
      ...nodeOptions,
      width,
      height,
      components: [
        part("Button", {
          looks: {
            up: `${KIT_FOLDER}button_${color}`,
            down: `${KIT_FOLDER}button_${color}_down`,
            off: `${KIT_FOLDER}button_grey`,
          },
          face: ref("face"),
          pressDrop: 5,
          pays,
        }),
        ...components,
      ],
    },
    [node("face", { y: FACE_OFFSET_Y, width, height }, [...face, ...extra]), ...fixed],
  );
}

/** A button with a badge at its corner, which screens show or hide. */
export function badgedButton(
  name: string,
  color: ButtonColor,
  text: string,
  options: ButtonOptions,
): NodeData {
  const { width = 240, height = 84, fixed = [] } = options;
  const corner = { x: width / 2 - 10, y: height / 2 - 6, width: 36, height: 36, active: false };
  return button(name, color, text, { ...options, fixed: [badge("redpoint", corner), ...fixed] });
}

/** A button that opens the screen where a task can be done. */
export const goButton = (name: string, options: ButtonOptions) => button(name, "green", "i18n_170", options);

/** Arranges nodes in a centered row, which is scaled down if it gets too long for its width. */
export function rowLayout(spacing = 8) {
  return part("Layout", { type: "row", spacing, shrinks: true });
}

function costLine(cost: NonNullable<ButtonOptions["cost"]>, width: number, size: number, y: number) {
  return node("cost", { y, width, height: size * 1.4, components: [rowLayout(6)] }, [
    sprite(cost.iconName ?? "costIcon:spr", cost.icon, { width: size * 1.45, height: size * 1.45 }),
    label(cost.labelName ?? "cost:lab", cost.text, outlined(size)),
  ]);
}

/** A round button with an image: close, back, help, plus, or any icon on a colored disc. */
export function roundButton(
  name: string,
  image: "close" | "back" | "next" | "info" | "plus" | "minus" | ButtonColor,
  options: NodeOptions & { icon?: string; iconSize?: number } = {},
  children: NodeData[] = [],
): NodeData {
  const isSmall = image === "plus" || image === "minus";
  const {
    width = isSmall ? 44 : 68,
    icon,
    iconSize = width * 0.66,
    components = [],
    ...nodeOptions
  } = options;
  const hasOwnImage = ["close", "back", "next", "info", "plus", "minus"].includes(image);
  return sprite(
    name,
    `${KIT_FOLDER}${hasOwnImage ? image : `round_${image}`}`,
    {
      ...nodeOptions,
      width,
      height: width,
      components: [part("Button", { pressScale: 0.92 }), ...components],
    },
    [...(icon ? [sprite("icon:spr", icon, { width: iconSize, height: iconSize, y: 2 })] : []), ...children],
  );
}

/** Makes any image a button that shrinks a little when pressed. */
export function pressable(pressScale = 0.94) {
  return part("Button", { pressScale });
}

/** Like `pressable`, but for a button that costs something or opens an ad. */
export function payable(pressScale = 0.94) {
  return part("Button", { pressScale, pays: true });
}

/** A wide button for one of several choices: an image or a letter on a colored disc, followed by a text. */
export function rowButton(
  name: string,
  text: string,
  options: NodeOptions & { color?: ButtonColor; letter?: string; icon?: string; labelName?: string } = {},
): NodeData {
  const { color = "blue", letter, icon, labelName = "name:lab", components = [], ...nodeOptions } = options;
  const { width = 440, height = 104 } = nodeOptions;
  return row(name, { ...nodeOptions, width, height, components: [pressable(0.96), ...components] }, [
    sprite("disc", `${KIT_FOLDER}round_${color}`, { left: 20, width: 68, height: 68 }, [
      ...(icon ? [sprite("icon", icon, { width: 56, height: 56, y: 3 })] : []),
      ...(letter ? [label("letter", letter, outlined(38), { y: 4 })] : []),
    ]),
    label(labelName, text, textStyles.heading, { left: 110, width: width - 190, height: 44 }),
    sprite("arrow", "images/icon/arrow_right", { right: 20, width: 40, height: 40 }),
  ]);
}
