export type FontTables = Map<string, Buffer>;

export function readTables(font: Buffer): FontTables {
  const tables: FontTables = new Map();
  for (let i = 0; i < font.readUInt16BE(4); i++) {
    const offset = 12 + 16 * i;
    const start = font.readUInt32BE(offset + 8);
    tables.set(
      font.toString("latin1", offset, offset + 4),
      font.subarray(start, start + font.readUInt32BE(offset + 12)),
    );
  }
  return tables;
}

/** Returns the glyph number of each character in a font. */
export function readGlyphs(tables: FontTables): Map<number, number> {
  const cmap = getTable(tables, "cmap");
  const glyphs = new Map<number, number>();
  for (let i = 0; i < cmap.readUInt16BE(2); i++) {
    const offset = cmap.readUInt32BE(8 + 8 * i);
    if (cmap.readUInt16BE(offset) === 4) readSegments(cmap.subarray(offset), glyphs);
  }
  return glyphs;
}

function readSegments(part: Buffer, glyphs: Map<number, number>) {
  const count = part.readUInt16BE(6) / 2;
  for (let i = 0; i < count; i++) {
    const end = part.readUInt16BE(14 + 2 * i);
    const start = part.readUInt16BE(16 + 2 * (count + i));
    const delta = part.readUInt16BE(16 + 2 * (2 * count + i));
    const rangeAt = 16 + 2 * (3 * count + i);
    const range = part.readUInt16BE(rangeAt);
    for (let codePoint = start; codePoint <= end && codePoint < 0xffff; codePoint++) {
      const glyph = range === 0 ? codePoint : part.readUInt16BE(rangeAt + range + 2 * (codePoint - start));
      if (glyph !== 0) glyphs.set(codePoint, (glyph + delta) & 0xffff);
    }
  }
}

/** Returns the same font with only these characters. It keeps its names, and with them its license. */
export function createSubset(tables: FontTables, codePoints: number[]): FontTables {
  const glyphs = readGlyphs(tables);
  const sorted = codePoints.filter((codePoint) => glyphs.has(codePoint)).sort((a, b) => a - b);
  const keptGlyphs = [0, ...sorted.map((codePoint) => glyphs.get(codePoint) as number)];
  const outlines = keptGlyphs.map((glyph) => getOutline(tables, glyph));
  if (outlines.some((outline) => outline.length > 0 && outline.readInt16BE(0) < 0))
    throw new Error("the font has composite glyphs, which this tool does not support");

  const head = Buffer.from(getTable(tables, "head"));
  // Bit 11 says that the font was repacked without loss, as WOFF2 requires.
  head.writeUInt16BE(head.readUInt16BE(16) | 0x800, 16);
  // Store the outlines' positions as 32-bit numbers.
  head.writeInt16BE(1, 50);
  const hhea = Buffer.from(getTable(tables, "hhea"));
  hhea.writeUInt16BE(keptGlyphs.length, 34);
  const maxp = Buffer.from(getTable(tables, "maxp"));
  maxp.writeUInt16BE(keptGlyphs.length, 4);
  return new Map([
    ["cmap", encodeCharacterMap(sorted)],
    ["head", head],
    ["hhea", hhea],
    ["hmtx", Buffer.concat(keptGlyphs.map((glyph) => getMetrics(tables, glyph)))],
    ["maxp", maxp],
    ["name", getTable(tables, "name")],
    ["OS/2", getTable(tables, "OS/2")],
    ["post", getTable(tables, "post")],
    ["glyf", Buffer.concat(outlines)],
    ["loca", encodeOutlineOffsets(outlines)],
  ]);
}

function getTable(tables: FontTables, name: string): Buffer {
  const found = tables.get(name);
  if (!found) throw new Error(`the font has no table "${name}"`);
  return found;
}

function getOutline(tables: FontTables, glyph: number): Buffer {
  const loca = getTable(tables, "loca");
  const hasLongOffsets = getTable(tables, "head").readInt16BE(50) === 1;
  const getOutlineOffset = (i: number) =>
    hasLongOffsets ? loca.readUInt32BE(4 * i) : 2 * loca.readUInt16BE(2 * i);
  return getTable(tables, "glyf").subarray(getOutlineOffset(glyph), getOutlineOffset(glyph + 1));
}

/** Returns width and left bearing. Glyphs after the last full entry share its width. */
function getMetrics(tables: FontTables, glyph: number): Buffer {
  const hmtx = getTable(tables, "hmtx");
  const fullEntries = getTable(tables, "hhea").readUInt16BE(34);
  if (glyph < fullEntries) return hmtx.subarray(4 * glyph, 4 * glyph + 4);
  const bearing = 4 * fullEntries + 2 * (glyph - fullEntries);
  return Buffer.concat([
    hmtx.subarray(4 * fullEntries - 4, 4 * fullEntries - 2),
    hmtx.subarray(bearing, bearing + 2),
  ]);
}

function encodeOutlineOffsets(outlines: Buffer[]): Buffer {
  const loca = Buffer.alloc(4 * (outlines.length + 1));
  let end = 0;
  outlines.forEach((outline, i) => {
    end += outline.length;
    loca.writeUInt32BE(end, 4 * (i + 1));
  });
  return loca;
}

/**
 * Returns the `cmap` table, which maps characters to glyphs. Glyphs are numbered in the order of the
 * characters, so each run of characters is one segment.
 */
function encodeCharacterMap(codePoints: number[]): Buffer {
  const runs: [start: number, end: number, delta: number][] = [];
  codePoints.forEach((codePoint, i) => {
    const last = runs.at(-1);
    if (last && last[1] === codePoint - 1) last[1] = codePoint;
    else runs.push([codePoint, codePoint, (i + 1 - codePoint) & 0xffff]);
  });
  runs.push([0xffff, 0xffff, 1]);
  const count = runs.length;
  const power = 2 ** Math.floor(Math.log2(count));
  const size = 16 + 8 * count;
  const values = [
    // Header: version 0, one table for Unicode on Windows, which begins after 12 bytes.
    ...[0, 1, 3, 1, 0, 12],
    // Format 4, its size, no language, and four numbers that speed up the search.
    ...[4, size, 0, 2 * count, 2 * power, Math.log2(power), 2 * (count - power)],
    ...runs.map(([, end]) => end),
    0,
    ...runs.map(([start]) => start),
    ...runs.map(([, , delta]) => delta),
    ...runs.map(() => 0),
  ];
  const cmap = Buffer.alloc(2 * values.length);
  values.forEach((value, i) => {
    cmap.writeUInt16BE(value, 2 * i);
  });
  return cmap;
}
