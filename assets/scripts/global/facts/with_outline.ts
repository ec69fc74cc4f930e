/** For rich texts: words with the dark outline of titles, in the label's own colour unless another one is named. */
export function withOutline(words: string, color?: string) {
  const inner = color ? `<color=${color}>${words}</color>` : words;
  return `<outline color=#261e1d width=3>${inner}</outline>`;
}
