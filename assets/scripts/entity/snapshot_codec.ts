import { Encoder } from "@msgpack/msgpack";
import type { Snapshot } from "./tracked_object";

/**
 * Encodes snapshots. Writes integer keys as numbers, as the server does, because the library alone would
 * write all keys as strings. The library encodes all other values.
 */
const values = new Encoder();
let bytes = new Uint8Array(1 << 16);
let length = 0;

export function encodeSnapshot(image: Snapshot) {
  length = 0;
  writeTable(image);
  return bytes.slice(0, length);
}

function writeTable(table: Snapshot) {
  const keys = Object.keys(table);
  const size = keys.length;
  if (size < 0x10) append([0x80 | size]);
  else if (size < 0x10000) append([0xde, size >> 8, size & 0xff]);
  else append([0xdf, size >>> 24, (size >> 16) & 0xff, (size >> 8) & 0xff, size & 0xff]);
  for (const key of keys) {
    const number = Number(key);
    append(values.encodeSharedRef(Number.isSafeInteger(number) && `${number}` === key ? number : key));
    const value = table[key];
    if (isTable(value)) writeTable(value);
    else append(values.encodeSharedRef(value));
  }
}

function isTable(value: unknown): value is Snapshot {
  return typeof value === "object" && value !== null && !Array.isArray(value) && !ArrayBuffer.isView(value);
}

function append(chunk: ArrayLike<number>) {
  if (length + chunk.length > bytes.length) {
    const larger = new Uint8Array(2 * (length + chunk.length));
    larger.set(bytes);
    bytes = larger;
  }
  bytes.set(chunk, length);
  length += chunk.length;
}
