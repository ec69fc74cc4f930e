import { Decoder, Encoder } from "@msgpack/msgpack";
import { unzlibSync } from "fflate";

const encoder = new Encoder();
const decoder = new Decoder();

/**
 * Encodes a value with MessagePack. Keys of objects are written as strings, so it isn't suitable for
 * snapshots of records, whose keys are numbers.
 */
export function pack(value: unknown) {
  return encoder.encode(value);
}

/**
 * Decodes one MessagePack document. Maps become plain objects, 64-bit numbers become plain numbers, and byte
 * strings stay bytes. Throws unless the bytes are exactly one whole document.
 */
export function unpack(bytes: Uint8Array) {
  return decoder.decode(bytes);
}

/**
 * Decodes a document that is nested in another one. A long one may be compressed, and then begins with a byte
 * below 0x80. In an uncompressed document, such a byte is a small number with nothing after it.
 */
export function unpackNestedDocument(bytes: Uint8Array) {
  const isCompressed = bytes.length > 1 && bytes[0] < 0x80;
  return unpack(isCompressed ? unzlibSync(bytes) : bytes);
}

/**
 * Width in bytes of the number, or of the length of a string, byte string or list, for each type byte
 * starting with 0xc0.
 */
const TYPE_WIDTHS = [
  0, 0, 0, 0, 1, 2, 4, 1, 2, 4, 4, 8, 1, 2, 4, 8, 1, 2, 4, 8, 1, 2, 4, 8, 16, 1, 2, 4, 2, 4, 2, 4,
];
// First type byte of each kind of value.
const BYTES_TYPE = 0xc4;
const EXTENSION_TYPE = 0xc7;
const NUMBER_TYPE = 0xca;
const FIXED_EXTENSION_TYPE = 0xd4;
const TEXT_TYPE = 0xd9;
const LIST_TYPE = 0xdc;
const MAP_TYPE = 0xde;

/**
 * Maximum number of values in one document. Reports of fights have about one value per three bytes, and end
 * at half a megabyte.
 */
const MAX_VALUES = 200_000;

/**
 * Decodes untrusted bytes. A few bytes can announce nested lists with millions of entries, and memory would
 * be allocated for all of them. So this first throws if more values are announced than there are bytes, or
 * than any message needs.
 */
export function unpackUntrusted(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const readLength = (at: number, width: number) =>
    width === 1 ? view.getUint8(at) : width === 2 ? view.getUint16(at) : view.getUint32(at);
  let offset = 0;
  let announcedCount = 1;
  for (let values = 1; announcedCount > 0; values++) {
    if (announcedCount > bytes.length - offset || values > MAX_VALUES)
      throw new RangeError("a message declares more values than it can hold");
    const typeByte = bytes[offset++];
    announcedCount--;
    if (typeByte < 0x80 || typeByte >= 0xe0) continue;
    if (typeByte < 0x90) announcedCount += 2 * (typeByte & 15);
    else if (typeByte < 0xa0) announcedCount += typeByte & 15;
    else if (typeByte < 0xc0) offset += typeByte & 31;
    else {
      const width = TYPE_WIDTHS[typeByte - 0xc0];
      const isLong = (typeByte >= BYTES_TYPE && typeByte < NUMBER_TYPE) || typeByte >= TEXT_TYPE;
      const length = isLong ? readLength(offset, width) : 0;
      offset += width;
      if (typeByte >= MAP_TYPE) announcedCount += 2 * length;
      else if (typeByte >= LIST_TYPE) announcedCount += length;
      else offset += length;
      if (
        (typeByte >= EXTENSION_TYPE && typeByte < NUMBER_TYPE) ||
        (typeByte >= FIXED_EXTENSION_TYPE && typeByte < TEXT_TYPE)
      )
        offset++;
    }
  }
  return unpack(bytes);
}
