/** Returns colored text with an outline, which makes it readable on an image. */
export const formatColoredText = (color: string, text: string) =>
  `<outline color=#000000 width=3><color=${color}>${text}</color></outline>`;

/** Returns a title such as "Tier 5", with the number in yellow. */
export const formatLayerTitle = (layer: number) =>
  `<outline color=#000000 width=3>i18n_772(<color=#ffde26>${layer}</color>)</outline>`;
