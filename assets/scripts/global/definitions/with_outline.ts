/** Adds the dark outline of titles to a rich text. By default the text keeps the label's color. */
export function withOutline(words: string, color?: string) {
  const inner = color ? `<color=${color}>${words}</color>` : words;
  return `<outline color=#261e1d width=3>${inner}</outline>`;
}
