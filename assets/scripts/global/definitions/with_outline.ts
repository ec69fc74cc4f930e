/** Adds the dark outline of titles to a rich text. By default the text keeps the label's color. */
export function withOutline(text: string, color?: string) {
  const inner = color ? `<color=${color}>${text}</color>` : text;
  return `<outline color=#261e1d width=3>${inner}</outline>`;
}
