import { type TextStyle, textStyle } from "#engine/widgets/label";
import { palette } from "./palette";

/** Letters with a dark outline, which is repeated below them. White by default. */
function outlined(size: number, color: string = palette.white): TextStyle {
  return textStyle({
    size,
    color,
    weight: 700,
    spacing: 0.025,
    outline: palette.textOutline,
    outlineWidth: size >= 44 ? 5 : size >= 30 ? 4 : 3,
    lip: 0.07,
  });
}

function flat(size: number, color: string, weight = 600): TextStyle {
  return textStyle({ size, color, weight, spacing: 0, outline: undefined, outlineWidth: 0, lip: 0 });
}

/** The text styles that have a name. `label` and `richText` take the name or the style. */
export const textStyles = {
  /** White, for titles on ribbons and images. */
  title: outlined(42),
  bigButton: outlined(38),
  button: outlined(34),
  smallButton: outlined(28),
  /** White, for texts and numbers on images and dark bars. */
  bright: outlined(26),
  brightSmall: outlined(22),
  brightTiny: outlined(20),
  gold: outlined(24, palette.brightYellow),
  /** Brown, for panels. */
  heading: flat(30, palette.text, 700),
  strong: flat(26, palette.text, 700),
  text: flat(26, palette.text),
  quiet: flat(23, palette.quiet),
  label: flat(20, palette.quiet),
  gain: flat(23, palette.gain, 700),
  loss: flat(23, palette.loss, 700),
} as const;

export type TextStyleName = keyof typeof textStyles;

export { flat, outlined };
