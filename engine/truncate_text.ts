/**
 * Returns the beginning of a text, at most `limit` code points long. Graphemes stay whole, because half of a
 * flag or of a family emoji would show as something else.
 */
export function truncateText(text: string, limit: number) {
  if ([...text].length <= limit) return text;
  let length = 0;
  let cut = "";
  for (const character of splitGraphemes(text)) {
    length += [...character].length;
    if (length > limit) break;
    cut += character;
  }
  return cut;
}

const segmenter = "Segmenter" in Intl ? new Intl.Segmenter() : undefined;
/** Code points that may form one grapheme with their neighbors. */
const joining = /[\p{M}\p{Emoji_Modifier}\p{Regional_Indicator}\u200d]/u;

/** Splits a text into graphemes. Older browsers can only split it into code points. */
export function splitGraphemes(text: string): Iterable<string> {
  if (!segmenter || text.length < 2 || !joining.test(text)) return text;
  return Array.from(segmenter.segment(text), ({ segment }) => segment);
}
