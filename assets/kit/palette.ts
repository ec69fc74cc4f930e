/**
 * The colors of the game. Prefabs only use other colors for unique backgrounds. The colors of buttons are
 * part of their images.
 */
export const palette = {
  ink: "#4a2718",
  text: "#7a472a",
  quiet: "#a0714b",
  gain: "#3f8a1f",
  loss: "#bc3034",
  /** Amounts that the player can't afford, next to a price. */
  lack: "#f72025",
  textOutline: "#261e1d",
  white: "#ffffff",
  backdrop: "#2b1510",
  cream: "#fff3dc",
  inner: "#f8e4bf",
  wood: "#c28a54",
  green: "#6fcb3c",
  blue: "#45b1f0",
  gray: "#bdb2a8",
  red: "#f4544c",
  yellow: "#ffd23e",
  purple: "#a071ec",
  /** Bright colors for numbers and texts with a dark outline. */
  brightGreen: "#a6f06a",
  brightYellow: "#ffe052",
  brightRed: "#ff8a7d",
  brightGray: "#d5dee8",
} as const;

/** Opacity of the dimmed scene behind a window. */
export const BACKDROP_OPACITY = 158;

/** Colors of the eight qualities, from plain to legendary. The first one has index 1, as in the tables. */
export const qualityColors = [
  "#bdb2a8",
  "#e2d8c9",
  "#4fb043",
  "#3fa9f2",
  "#8a5bdc",
  "#f474b8",
  "#ff9a1f",
  "#c8283f",
  "#ffd731",
] as const;

/** Colors of the eight qualities for texts on a light background, dark enough to read. */
export const qualityTextColors = [
  "#8e8279",
  "#8c7a63",
  "#2c7727",
  "#1f6fb5",
  "#5a329f",
  "#b53d80",
  "#b9560a",
  "#9c1a32",
  "#a36a08",
] as const;
