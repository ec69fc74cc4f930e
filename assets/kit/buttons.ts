import type { NodeData } from "#engine/prefab";
import { ref } from "#engine/prefab";
import { label, type NodeOptions, node, part, sliced, sprite } from "./build";
import { badge, row } from "./panels";
import { outlined, texts } from "./text";

const KIT = "images/kit/";

/** Green does it, blue looks at it, orange pays for it, grey is not yet. */
export type ButtonColor = "green" | "blue" | "orange" | "grey" | "red" | "yellow" | "purple";

export interface ButtonOptions extends NodeOptions {
  /** Size of the letters; two fifths of the height when left out. */
  size?: number;
  /** How many lines the text may have. */
  lines?: number;
  /** Path of a picture before the text. */
  icon?: string;
  iconName?: string;
  labelName?: string;
  /** A second line: what it costs. */
  cost?: { icon: string; text: string; iconName?: string; labelName?: string };
  /**
   * Orange buttons and those with a price do, unless they only lead somewhere; others where they say so: an ad, a last
   * question. See `Button`.
   */
  pays?: boolean;
  /** Further nodes that move with the button's face. */
  extra?: NodeData[];
  /** Further nodes that stay while the face goes down, as badges do. */
  fixed?: NodeData[];
}

/** The middle of a button's face lies above the middle of its node: below is the lip. */
const FACE = 4.5;
/** What stands on a button is so much narrower: it keeps clear of the rim. */
const RIM = 44;

/** A button with a text; what is pressed down with it stands in its child "face". */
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
  const { iconName = "icon:spr", labelName = "label:lab", components = [], ...place } = rest;
  const face: NodeData[] = [];
  const iconSize = Math.round(height * 0.5);
  const textY = cost ? size * 0.45 : 0;
  if (icon !== undefined && text === "")
    face.push(sprite(iconName, icon, { width: iconSize, height: iconSize }));
  else if (icon !== undefined)
    face.push(
      node("line", { y: textY, width: width - RIM, height: size * 1.3, components: [inLine()] }, [
        sprite(iconName, icon, { width: iconSize, height: iconSize }),
        label(labelName, text, outlined(size)),
      ]),
    );
  else if (text !== "" || labelName !== "label:lab")
    face.push(
      label(labelName, text, outlined(size), { y: textY, width: width - RIM, height: size * 1.3 * lines }),
    );
  if (cost) face.push(costLine(cost, width - RIM, Math.round(size * 0.76), -size * 0.62));
  return sliced(
    name,
    `${KIT}button_${color}`,
    {
      ...place,
      width,
      height,
      components: [
        part("Button", {
          looks: {
            up: `${KIT}button_${color}`,
            down: `${KIT}button_${color}_down`,
            off: `${KIT}button_grey`,
          },
          face: ref("face"),
          pressDrop: 5,
          pays,
        }),
        ...components,
      ],
    },
    [node("face", { y: FACE, width, height }, [...face, ...extra]), ...fixed],
  );
}

/** A button with a badge at its corner, which screens switch. */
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

/** Leads to the place where something can be done. */
export const goButton = (name: string, options: ButtonOptions) => button(name, "green", "i18n_170", options);

/** Centred things in a row that keeps together, and within its width, when a text gets longer. */
export function inLine(spacing = 8) {
  return part("Layout", { type: "row", spacing, shrinks: true });
}

function costLine(cost: NonNullable<ButtonOptions["cost"]>, width: number, size: number, y: number) {
  return node("cost", { y, width, height: size * 1.4, components: [inLine(6)] }, [
    sprite(cost.iconName ?? "costIcon:spr", cost.icon, { width: size * 1.45, height: size * 1.45 }),
    label(cost.labelName ?? "cost:lab", cost.text, outlined(size)),
  ]);
}

/** A round button with a picture: close, back, help, plus, or any icon on a coloured disc. */
export function roundButton(
  name: string,
  picture: "close" | "back" | "next" | "info" | "plus" | "minus" | ButtonColor,
  options: NodeOptions & { icon?: string; iconSize?: number } = {},
  children: NodeData[] = [],
): NodeData {
  const small = picture === "plus" || picture === "minus";
  const { width = small ? 44 : 68, icon, iconSize = width * 0.66, components = [], ...place } = options;
  const whole = ["close", "back", "next", "info", "plus", "minus"].includes(picture);
  return sprite(
    name,
    `${KIT}${whole ? picture : `round_${picture}`}`,
    { ...place, width, height: width, components: [part("Button", { pressScale: 0.92 }), ...components] },
    [...(icon ? [sprite("icon:spr", icon, { width: iconSize, height: iconSize, y: 2 })] : []), ...children],
  );
}

/** Makes any picture a button that gives way a little. */
export function pressable(pressScale = 0.94) {
  return part("Button", { pressScale });
}

/** The same for one that costs something or opens an ad. */
export function payable(pressScale = 0.94) {
  return part("Button", { pressScale, pays: true });
}

/** One of several ways to go on: its sign on a coloured disc, then its words. A sign is a picture or a letter. */
export function rowButton(
  name: string,
  text: string,
  options: NodeOptions & { color?: ButtonColor; letter?: string; icon?: string; labelName?: string } = {},
): NodeData {
  const { color = "blue", letter, icon, labelName = "name:lab", components = [], ...place } = options;
  const { width = 440, height = 104 } = place;
  return row(name, { ...place, width, height, components: [pressable(0.96), ...components] }, [
    sprite("disc", `${KIT}round_${color}`, { left: 20, width: 68, height: 68 }, [
      ...(icon ? [sprite("icon", icon, { width: 56, height: 56, y: 3 })] : []),
      ...(letter ? [label("letter", letter, outlined(38), { y: 4 })] : []),
    ]),
    label(labelName, text, texts.heading, { left: 110, width: width - 190, height: 44 }),
    sprite("arrow", "images/icon/arrow_right", { right: 20, width: 40, height: 40 }),
  ]);
}
