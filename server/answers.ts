import { deflateSync } from "node:zlib";
import { ClientProtocols, type MessageName } from "#scripts/protocol/client_protocols";
import { isAlwaysCompressed, writeFrame } from "#scripts/protocol/frame_codec";
import type { WrittenFields } from "#scripts/protocol/message_fields";
import { pack } from "#scripts/protocol/message_pack";
import type { MessageInfo } from "#scripts/protocol/message_proto_info";

/** Reports of fights have up to half a megabyte, and a tenth of that compressed: weak lines need it. */
const isSentCompressed = (info: MessageInfo, index: number) =>
  isAlwaysCompressed(info, index) || info.response?.[index] === "FightInfo";

/** Writes an answer or push as the server sends it. Images of records go in as bytes. */
export function writeAnswer<Name extends MessageName>(
  name: Name,
  fields: WrittenFields<(typeof ClientProtocols)[Name]>,
  playerId: number,
) {
  const info: MessageInfo = ClientProtocols[name];
  if (!info.response) throw new Error(`${name} has no answer`);
  const values = info.response.map((field, index) => {
    const value = (fields as Record<string, unknown>)[field];
    return value !== undefined && isSentCompressed(info, index) ? deflateSync(pack(value)) : value;
  });
  return writeFrame(-info.protoId, playerId, pack(values));
}
