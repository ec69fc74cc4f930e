import { Decoder, Encoder } from "@msgpack/msgpack";

const encoder = new Encoder();
const decoder = new Decoder();

/** Encodes a value with MessagePack. The keys of its objects travel as texts. */
export function pack(value: unknown) {
  return encoder.encode(value);
}

/**
 * Decodes one MessagePack document. Maps become plain objects, 64-bit numbers plain numbers, byte strings
 * stay bytes. Throws when the bytes are anything but one whole document.
 */
export function unpack(bytes: Uint8Array) {
  return decoder.decode(bytes);
}

/**
 * Encodes the image of a record. Its slots and the ids in its maps travel as whole numbers, which an object
 * of this language cannot tell from texts.
 */
export function packImage(image: object) {
  const writer = new ImageWriter();
  writer.write(image);
  return writer.bytes.slice(0, writer.size);
}

class ImageWriter {
  bytes = new Uint8Array(1024);
  size = 0;

  write(value: unknown) {
    if (!isMap(value)) return this.append(encoder.encodeSharedRef(value));
    // A slot without a value is left out: nil would tell the reader to forget what it holds.
    const keys = Object.keys(value).filter((key) => value[key] !== undefined);
    this.append(mapHeader(keys.length));
    for (const key of keys) {
      this.append(encoder.encodeSharedRef(isWholeNumber(key) ? Number(key) : key));
      this.write(value[key]);
    }
  }

  private append(part: ArrayLike<number> & { length: number }) {
    const needed = this.size + part.length;
    if (needed > this.bytes.length) {
      const grown = new Uint8Array(needed * 2);
      grown.set(this.bytes.subarray(0, this.size));
      this.bytes = grown;
    }
    this.bytes.set(part, this.size);
    this.size = needed;
  }
}

function isMap(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value) && !ArrayBuffer.isView(value);
}

function isWholeNumber(key: string) {
  return String(Number(key)) === key && Number.isSafeInteger(Number(key));
}

function mapHeader(count: number) {
  if (count < 0x10) return [0x80 | count];
  if (count < 0x10000) return [0xde, count >> 8, count & 0xff];
  return [0xdf, count >>> 24, (count >> 16) & 0xff, (count >> 8) & 0xff, count & 0xff];
}
