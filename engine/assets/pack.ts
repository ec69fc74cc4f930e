/**
 * Joins many small strings into one file. Its first line contains the length of each, followed by the strings
 * themselves. A string is only extracted when it is requested, so opening a pack of a thousand images only
 * costs parsing the first line.
 */
export function joinPack(texts: Record<string, string>): string {
  const lengths = Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text.length]));
  return `${JSON.stringify(lengths)}\n${Object.values(texts).join("")}`;
}

export class Pack {
  private readonly ranges = new Map<string, [start: number, end: number]>();

  constructor(private readonly content: string) {
    const head = content.indexOf("\n");
    const lengths = JSON.parse(content.slice(0, head)) as Record<string, number>;
    let start = head + 1;
    for (const [name, length] of Object.entries(lengths)) {
      this.ranges.set(name, [start, start + length]);
      start += length;
    }
    if (start !== content.length) throw new Error("the resource pack has the wrong length");
  }

  text(name: string): string | undefined {
    const range = this.ranges.get(name);
    return range && this.content.slice(...range);
  }
}
