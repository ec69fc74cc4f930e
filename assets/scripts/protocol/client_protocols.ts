import { type MessageInfo, MessageProtoInfo } from "./message_proto_info";

/** Messages by name, for `request` and `listen`. */
export const ClientProtocols = MessageProtoInfo;

export type MessageName = keyof typeof ClientProtocols;

/** All messages by positive ID. */
export const ClientProtocolsProto: Readonly<Record<number, MessageInfo | undefined>> = Object.fromEntries(
  Object.values(MessageProtoInfo).map((info) => [info.protoId, info]),
);
