import { brotliCompressSync, constants } from "node:zlib";
import type { FontTables } from "./truetype";

/** Common tables, in the order in which the format numbers them. */
const KNOWN_TAGS = [
  "cmap",
  "head",
  "hhea",
  "hmtx",
  "maxp",
  "name",
  "OS/2",
  "post",
  "cvt ",
  "fpgm",
  "glyf",
  "loca",
];
/**
 * Tables that the format can also store in a transformed form. Their flags say that they aren't transformed.
 */
const untransformedTables = new Set(["glyf", "loca"]);

/** Packs a font in the WOFF2 format. */
export function encodeWoff2(tables: FontTables): Buffer {
  const entries = [...tables];
  const directory = Buffer.from(
    entries.flatMap(([name, { length }]) => [
      KNOWN_TAGS.indexOf(name) | (untransformedTables.has(name) ? 0xc0 : 0),
      ...encodeBase128(length),
    ]),
  );
  const content = brotliCompressSync(Buffer.concat(entries.map(([, table]) => table)), {
    params: {
      [constants.BROTLI_PARAM_MODE]: constants.BROTLI_MODE_FONT,
      [constants.BROTLI_PARAM_QUALITY]: 11,
    },
  });
  const unpackedSize = entries.reduce((size, [, { length }]) => size + 16 + 4 * Math.ceil(length / 4), 12);
  const header = Buffer.alloc(48);
  const size = 4 * Math.ceil((header.length + directory.length + content.length) / 4);
  header.write("wOF2", "latin1");
  header.writeUInt32BE(0x00010000, 4);
  header.writeUInt32BE(size, 8);
  header.writeUInt16BE(entries.length, 12);
  header.writeUInt32BE(unpackedSize, 16);
  header.writeUInt32BE(content.length, 20);
  return Buffer.concat([header, directory, content], size);
}

function encodeBase128(value: number): number[] {
  const bytes = [value & 0x7f];
  for (let rest = value >>> 7; rest > 0; rest >>>= 7) bytes.unshift((rest & 0x7f) | 0x80);
  return bytes;
}
