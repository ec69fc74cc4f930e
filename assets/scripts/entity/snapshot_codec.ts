import { Encoder } from "@msgpack/msgpack";
import type { Snapshot } from "./tracked_object";

/** Encodes keys, and all values except maps. */
const valueEncoder = new Encoder();
let buffer = new Uint8Array(1 << 16);
let length = 0;

/**
 * Encodes a snapshot. Writes integer keys as numbers, because the library alone would write all keys as
 * strings.
 */
export function encodeSnapshot(snapshot: Snapshot) {
  length = 0;
  writeMap(snapshot);
  return buffer.slice(0, length);
}

function writeMap(map: Snapshot) {
  const keys = Object.keys(map);
  const size = keys.length;
  if (size < 0x10) append([0x80 | size]);
  else if (size < 0x10000) append([0xde, size >> 8, size & 0xff]);
  else append([0xdf, size >>> 24, (size >> 16) & 0xff, (size >> 8) & 0xff, size & 0xff]);
  for (const key of keys) {
    const number = Number(key);
    append(valueEncoder.encodeSharedRef(Number.isSafeInteger(number) && `${number}` === key ? number : key));
    const value = map[key];
    if (isMap(value)) writeMap(value);
    else append(valueEncoder.encodeSharedRef(value));
  }
}

function isMap(value: unknown): value is Snapshot {
  return typeof value === "object" && value !== null && !Array.isArray(value) && !ArrayBuffer.isView(value);
}

function append(chunk: ArrayLike<number>) {
  if (length + chunk.length > buffer.length) {
    const larger = new Uint8Array(2 * (length + chunk.length));
    larger.set(buffer);
    buffer = larger;
  }
  buffer.set(chunk, length);
  length += chunk.length;
}
