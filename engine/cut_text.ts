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

/** Older browsers tell characters only. */
function signsOf(text: string) {
  if (!("Segmenter" in Intl)) return text;
  return Array.from(new Intl.Segmenter().segment(text), ({ segment }) => segment);
}
