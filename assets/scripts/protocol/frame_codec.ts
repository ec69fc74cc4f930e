import { unzlibSync } from "fflate";
import { ClientProtocolsProto } from "./client_protocols";
import { unpack, unpackNestedDocument, unpackUntrusted } from "./message_pack";
import { DEFAULT_MAX_BYTES, type MessageInfo, MessageProtoZipInfo } from "./message_proto_info";

/*
 * A socket message holds one or more frames back to back. Fields of a frame by offset in bytes, all numbers
 * little-endian:
 *
 * - 0: length of the rest of the frame, after this field (u32)
 * - 4: message ID, positive from the client, negated from the server (i16)
 * - 6: player ID (f64)
 * - 14: body, one MessagePack document
 */
const LENGTH_SIZE = 4;
const HEADER_SIZE = 14;

export interface Frame {
  /** Message ID as it was sent. The server negates its IDs. */
  id: number;
  playerId: number;
  body: Uint8Array;
  /** Offset of the frame's end in its socket message. */
  end: number;
}

export function writeFrame(id: number, playerId: number, body: Uint8Array) {
  const bytes = new Uint8Array(HEADER_SIZE + body.length);
  const view = new DataView(bytes.buffer);
  view.setUint32(0, bytes.length - LENGTH_SIZE, true);
  view.setInt16(4, id, true);
  view.setFloat64(6, playerId, true);
  bytes.set(body, HEADER_SIZE);
  return bytes;
}

/**
 * Reads the frames of a socket message one by one. If a length is impossible, the rest can't be read: returns
 * where it starts.
 */
export function* readFrames(bytes: Uint8Array): Generator<Frame, { start: number; id?: number } | undefined> {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  let start = 0;
  while (start < bytes.length) {
    if (bytes.length - start < HEADER_SIZE) return { start };
    const id = view.getInt16(start + 4, true);
    const end = start + LENGTH_SIZE + view.getUint32(start, true);
    if (end < start + HEADER_SIZE || end > bytes.length) return { start, id };
    const body = bytes.subarray(start + HEADER_SIZE, end);
    yield { id, playerId: view.getFloat64(start + 6, true), body, end };
    start = end;
  }
  return undefined;
}

/**
 * Returns all frames of a socket message. `broken` tells where the unreadable rest starts. It is undefined if
 * everything was read.
 */
export function splitFrames(bytes: Uint8Array) {
  const frames: Frame[] = [];
  const reader = readFrames(bytes);
  let next = reader.next();
  for (; !next.done; next = reader.next()) frames.push(next.value);
  return { frames, broken: next.value };
}

/** Puts the fields of a request in the order in which they are sent. A list is returned unchanged. */
export function orderFields(info: MessageInfo, fields: object): readonly unknown[] {
  if (!info.param) return [];
  if (Array.isArray(fields)) return fields;
  return info.param.map((name) => (fields as Record<string, unknown>)[name]);
}

/**
 * Reads a response or push by field name. Nested documents are decoded. A field that the server left out
 * before others is sent as nil, and becomes undefined so that defaults apply.
 */
export function readResponse(info: MessageInfo, body: Uint8Array) {
  if (!info.response) throw new Error(`${info.className} has no response`);
  const content = unpack(body);
  // Accept a single field that was sent without a list.
  const values = Array.isArray(content) || info.response.length !== 1 ? (content as unknown[]) : [content];
  const data: Record<string, unknown> = {};
  info.response.forEach((name, index) => {
    const value = values[index] ?? undefined;
    data[name] = value instanceof Uint8Array ? unpackField(info, index, value) : value;
  });
  return data;
}

export const isAlwaysCompressed = ({ protoId }: MessageInfo, index: number) =>
  MessageProtoZipInfo[protoId]?.[index] === 1;

function unpackField(info: MessageInfo, index: number, document: Uint8Array) {
  return isAlwaysCompressed(info, index) ? unpack(unzlibSync(document)) : unpackNestedDocument(document);
}

/** A request as read by a server. */
export interface ClientRequest {
  info: MessageInfo;
  playerId: number;
  /** All values that were sent, including those beyond the named fields. */
  values: unknown[];
  fields: Record<string, unknown>;
  /** The request is longer than its message allows. None of it was read, and it has to be refused. */
  isTooLong: boolean;
}

/** Reads a request. Returns undefined if its ID is unknown, and throws if the body is invalid. */
export function readRequest(frame: Frame): ClientRequest | undefined {
  const info = ClientProtocolsProto[frame.id];
  if (!info) return undefined;
  const isTooLong = frame.body.length > (info.maxBytes ?? DEFAULT_MAX_BYTES);
  const values = isTooLong ? [] : unpackUntrusted(frame.body);
  if (!Array.isArray(values)) throw new Error(`the body of ${info.className} is not a list`);
  const fields = Object.fromEntries((info.param ?? []).map((name, index) => [name, values[index]]));
  return { info, playerId: frame.playerId, values, fields, isTooLong };
}
