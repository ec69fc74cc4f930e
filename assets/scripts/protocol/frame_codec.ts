import { unzlibSync } from "fflate";
import { ClientProtocolsProto } from "./client_protocols";
import { unpack, unpackClaim, unpackInner } from "./message_pack";
import { type MessageInfo, MessageProtoZipInfo, USUAL_LENGTH } from "./message_proto_info";

/*
 * A socket message holds one or more frames back to back. A frame, all numbers little-endian:
 *
 *   0   length     u32  of what follows this word
 *   4   id         i16  positive from the client, negated from the server
 *   6   player id  f64
 *   14  body            one MessagePack document
 */
const LENGTH_SIZE = 4;
const HEADER_SIZE = 14;

export interface Frame {
  /** As it travels: the server negates it. */
  id: number;
  playerId: number;
  body: Uint8Array;
  /** Where the frame ends in its socket message. */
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
 * Reads the frames of a socket message, one after the other. Where a length cannot be true, nothing behind it can be
 * found: returns where that begins.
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

/** All frames of a socket message, and where it is `broken`. */
export function splitFrames(bytes: Uint8Array) {
  const frames: Frame[] = [];
  const reader = readFrames(bytes);
  let next = reader.next();
  for (; !next.done; next = reader.next()) frames.push(next.value);
  return { frames, broken: next.value };
}

/** Puts the fields of a request in the order in which they travel. A ready list travels as it is. */
export function orderFields(info: MessageInfo, fields: object): readonly unknown[] {
  if (!info.param) return [];
  if (Array.isArray(fields)) return fields;
  return info.param.map((name) => (fields as Record<string, unknown>)[name]);
}

/**
 * Reads an answer or push by field name. Fields that are documents of their own come decoded. One that the server left
 * out travels as nil where others follow it: it is undefined like the rest, so that defaults take its place.
 */
export function readAnswer(info: MessageInfo, body: Uint8Array) {
  if (!info.response) throw new Error(`${info.className} has no answer`);
  const content = unpack(body);
  // A single field may come bare.
  const values = Array.isArray(content) || info.response.length !== 1 ? (content as unknown[]) : [content];
  const data: Record<string, unknown> = {};
  info.response.forEach((name, index) => {
    const value = values[index] ?? undefined;
    data[name] = value instanceof Uint8Array ? unpackField(info, index, value) : value;
  });
  return data;
}

/** These never come plain. */
export const isAlwaysCompressed = ({ protoId }: MessageInfo, index: number) =>
  MessageProtoZipInfo[protoId]?.[index] === 1;

function unpackField(info: MessageInfo, index: number, document: Uint8Array) {
  return isAlwaysCompressed(info, index) ? unpack(unzlibSync(document)) : unpackInner(document);
}

/** A request as a server reads it. */
export interface ClientRequest {
  info: MessageInfo;
  playerId: number;
  /** All that travelled, also what goes beyond the named fields. */
  values: unknown[];
  fields: Record<string, unknown>;
  /** More than the message may hold: nothing of it was read, and it is to be refused. */
  isTooLong: boolean;
}

/** Reads a request; gives nothing when its id is unknown. Throws when the body is broken. */
export function readRequest(frame: Frame): ClientRequest | undefined {
  const info = ClientProtocolsProto[frame.id];
  if (!info) return undefined;
  const isTooLong = frame.body.length > (info.longest ?? USUAL_LENGTH);
  const values = isTooLong ? [] : unpackClaim(frame.body);
  if (!Array.isArray(values)) throw new Error(`the body of ${info.className} is no list`);
  const fields = Object.fromEntries((info.param ?? []).map((name, index) => [name, values[index]]));
  return { info, playerId: frame.playerId, values, fields, isTooLong };
}
