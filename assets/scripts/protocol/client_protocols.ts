import { type MessageInfo, MessageProtoInfo } from "./message_proto_info";

/** The messages by name, as callers hand them to `request` and `listen`. */
export const ClientProtocols = MessageProtoInfo;

export type MessageName = keyof typeof ClientProtocols;

/** The same records by positive id. */
export const ClientProtocolsProto: Readonly<Record<number, MessageInfo | undefined>> = Object.fromEntries(
  Object.values(MessageProtoInfo).map((info) => [info.protoId, info]),
);
