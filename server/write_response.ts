import { deflateSync } from "node:zlib";
import { ClientProtocols, type MessageName } from "#scripts/protocol/client_protocols";
import { isAlwaysCompressed, writeFrame } from "#scripts/protocol/frame_codec";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import { pack } from "#scripts/protocol/message_pack";
import type { MessageInfo } from "#scripts/protocol/message_proto_info";

/**
 * Whether to compress a field of a response. Replays need up to half a megabyte, and a tenth of that when
 * compressed, which matters on slow connections.
 */
const isSentCompressed = (info: MessageInfo, index: number) =>
  isAlwaysCompressed(info, index) || info.response?.[index] === "FightInfo";

/** Encodes a response or push as the server sends it. Snapshots of records are passed as bytes. */
export function writeResponse<Name extends MessageName>(
  name: Name,
  fields: ResponseInput<(typeof ClientProtocols)[Name]>,
  playerId: number,
) {
  const info: MessageInfo = ClientProtocols[name];
  if (!info.response) throw new Error(`${name} has no response`);
  const values = info.response.map((field, index) => {
    const value = (fields as Record<string, unknown>)[field];
    return value !== undefined && isSentCompressed(info, index) ? deflateSync(pack(value)) : value;
  });
  return writeFrame(-info.protoId, playerId, pack(values));
}
