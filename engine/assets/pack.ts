/**
 * Joins many small strings into one file. Its first line contains the length of each, followed by the strings
 * themselves. A string is only extracted when it is requested, so opening a pack of a thousand images only
 * takes the time to parse the first line.
 */
export function joinPack(texts: Record<string, string>): string {
  const lengths = Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text.length]));
  return `${JSON.stringify(lengths)}\n${Object.values(texts).join("")}`;
}

export class Pack {
  private readonly rangesByName = new Map<string, [start: number, end: number]>();

  constructor(private readonly content: string) {
    const headerEnd = content.indexOf("\n");
    const lengths = JSON.parse(content.slice(0, headerEnd)) as Record<string, number>;
    let start = headerEnd + 1;
    for (const [name, length] of Object.entries(lengths)) {
      this.rangesByName.set(name, [start, start + length]);
      start += length;
    }
    if (start !== content.length) throw new Error("the resource pack has the wrong length");
  }

  getText(name: string): string | undefined {
    const range = this.rangesByName.get(name);
    return range && this.content.slice(...range);
  }
}
