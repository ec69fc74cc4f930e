/** A color as "#rrggbb" or "#rrggbbaa". */
export type Color = string;

export function toRgb(color: Color): number {
  return Number.parseInt(color.slice(1, 7), 16);
}

/** Returns the opacity of a color, from 0 to 1. */
export function getAlpha(color: Color): number {
  return color.length > 7 ? Number.parseInt(color.slice(7, 9), 16) / 255 : 1;
}

export function toColor(r: number, g: number, b: number, a = 255): Color {
  const toHex = (value: number) =>
    Math.max(0, Math.min(255, Math.round(value)))
      .toString(16)
      .padStart(2, "0");
  return `#${toHex(r)}${toHex(g)}${toHex(b)}${a === 255 ? "" : toHex(a)}`;
}

/** Returns a gray of the same brightness and opacity. */
export function toGray(color: Color): Color {
  const value = toRgb(color);
  const light = 0.3 * (value >> 16) + 0.59 * ((value >> 8) & 0xff) + 0.11 * (value & 0xff);
  return toColor(light, light, light) + color.slice(7);
}
