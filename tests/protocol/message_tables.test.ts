import { expect, it } from "vitest";
import { ClientProtocols, ClientProtocolsProto } from "#scripts/protocol/client_protocols";
import { orderFields, readAnswer, readRequest, splitFrames, writeFrame } from "#scripts/protocol/frame_codec";
import { CSMessageProto, SCMessageProto } from "#scripts/protocol/message_ids";
import { pack } from "#scripts/protocol/message_pack";
import { type MessageInfo, MessageProtoInfo } from "#scripts/protocol/message_proto_info";

const messages: MessageInfo[] = Object.values(MessageProtoInfo);

it("knows every message by name, by id and by both enumerations", () => {
  expect(messages).toHaveLength(290);
  expect(messages.filter((info) => info.param)).toHaveLength(201);
  expect(messages.filter((info) => info.response)).toHaveLength(279);
  for (const [name, info] of Object.entries<MessageInfo>(MessageProtoInfo)) {
    expect(info.className).toBe(name);
    expect(ClientProtocols[name as keyof typeof ClientProtocols]).toBe(info);
    expect(ClientProtocolsProto[info.protoId]).toBe(info);
    const enumName = CSMessageProto[info.protoId];
    expect(CSMessageProto[enumName as keyof typeof CSMessageProto]).toBe(info.protoId);
    expect(SCMessageProto[-info.protoId]).toBe(enumName.replace("CS_", "SC_"));
  }
  expect(Object.keys(ClientProtocolsProto)).toHaveLength(290);
});

it("names the ids by the message, with the exceptions that the server has", () => {
  const byRule = (name: string) =>
    name
      .replace(/([a-z0-9])([A-Z])/g, "$1_$2")
      .replace(/([A-Z])([A-Z][a-z])/g, "$1_$2")
      .toUpperCase();
  const exceptions = messages.filter(
    (info) => CSMessageProto[info.protoId] !== `CS_PACKET_${byRule(info.className)}`,
  );
  expect(exceptions).toHaveLength(39);
  expect(CSMessageProto.CS_PACKET_Server_Maintain).toBe(ClientProtocols.ServerMaintain.protoId);
  expect(SCMessageProto.SC_PACKET_MOUNT_UPGRAND).toBe(-ClientProtocols.Mount_Upgrade.protoId);
});

it.each(messages)("carries all fields of $className both ways", (info) => {
  const value = (name: string, index: number) => ({ [name]: index, list: [5e12, "夏", null, 0.5] });
  const fields = Object.fromEntries((info.param ?? []).map((name, index) => [name, value(name, index)]));
  const frame = writeFrame(info.protoId, 7, pack(orderFields(info, fields)));
  expect(readRequest(splitFrames(frame).frames[0])).toMatchObject({ info, playerId: 7, fields });

  if (!info.response) return expect(() => readAnswer(info, pack([]))).toThrow(info.className);
  const answer = Object.fromEntries(info.response.map((name, index) => [name, value(name, index)]));
  expect(readAnswer(info, pack(info.response.map((name) => answer[name])))).toEqual(answer);
});
