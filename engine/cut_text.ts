/**
 * The beginning of a text, at most so many characters long. What is one sign to the eye stays whole: a flag or a
 * family consists of several characters, and half of them would show as something else.
 */
export function cutText(text: string, limit: number) {
  if ([...text].length <= limit) return text;
  let length = 0;
  let cut = "";
  for (const sign of signsOf(text)) {
    length += [...sign].length;
    if (length > limit) break;
    cut += sign;
  }
  return cut;
}

const segmenter = "Segmenter" in Intl ? new Intl.Segmenter() : undefined;
/** Characters that may belong to one sign with their neighbours. */
const joining = /[\p{M}\p{Emoji_Modifier}\p{Regional_Indicator}\u200d]/u;

/** What the eye takes for one sign each. Older browsers tell characters only. */
export function signsOf(text: string): Iterable<string> {
  if (!segmenter || text.length < 2 || !joining.test(text)) return text;
  return Array.from(segmenter.segment(text), ({ segment }) => segment);
}
