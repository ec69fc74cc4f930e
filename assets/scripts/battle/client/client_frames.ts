import { BaseLog } from "#scripts/protocol/base_log";
import { ClientBase } from "./client_base";

/*
 * Message frames of the game socket, for headless clients. Numbers use the machine's byte order on both ends.
 */
const LENGTH_SIZE = 4;
const HEADER_SIZE = 14;

export function createFrame(messageId: number, playerId: number, body: Uint8Array) {
  const bytes = new Uint8Array(HEADER_SIZE + body.length);
  const view = new DataView(bytes.buffer);
  const isLittleEndian = !ClientBase.isNetwork;
  view.setUint32(0, bytes.length - LENGTH_SIZE, isLittleEndian);
  view.setUint16(4, messageId, isLittleEndian);
  view.setFloat64(6, playerId, isLittleEndian);
  bytes.set(body, HEADER_SIZE);
  return bytes;
}

/** Calls `handle` for each message. Stops at an invalid length, because the next message can't be located. */
export function forEachFrame(
  received: ArrayBuffer | Uint8Array,
  handle: (messageId: number, body: Uint8Array) => void,
) {
  const bytes = received instanceof Uint8Array ? received : new Uint8Array(received);
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const isLittleEndian = !ClientBase.isNetwork;
  for (let start = 0; start < bytes.length; ) {
    const isWhole = start + HEADER_SIZE <= bytes.length;
    const end = isWhole ? start + LENGTH_SIZE + view.getUint32(start, isLittleEndian) : 0;
    if (end < start + HEADER_SIZE || end > bytes.length) {
      BaseLog.e("incomplete message:", bytes.length - start, "bytes");
      return;
    }
    const messageId = view.getInt16(start + 4, isLittleEndian);
    try {
      handle(messageId, bytes.subarray(start + HEADER_SIZE, end));
    } catch (error) {
      // Continue after an unreadable message, because the following ones must still be handled.
      BaseLog.e("message", messageId, "failed:", error);
    }
    start = end;
  }
}
