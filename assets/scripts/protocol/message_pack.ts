import { Decoder, Encoder } from "@msgpack/msgpack";

const encoder = new Encoder();
const decoder = new Decoder();

/** Encodes a value with MessagePack. The keys of its objects travel as texts; images of records need numbers. */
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
