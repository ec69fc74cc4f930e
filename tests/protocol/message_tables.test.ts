import { expect, it } from "vitest";
import { ClientProtocols, ClientProtocolsProto } from "#scripts/protocol/client_protocols";
import {
  orderFields,
  readRequest,
  readResponse,
  splitFrames,
  writeFrame,
} from "#scripts/protocol/frame_codec";
import { CSMessageProto, SCMessageProto } from "#scripts/protocol/message_ids";
import { pack } from "#scripts/protocol/message_pack";
import { type MessageInfo, MessageProtoInfo } from "#scripts/protocol/message_proto_info";

const messages: MessageInfo[] = Object.values(MessageProtoInfo);

it("finds every message by its name and by its own ID", () => {
  for (const [name, info] of Object.entries<MessageInfo>(MessageProtoInfo)) {
    expect(info.className).toBe(name);
    expect(ClientProtocols[name as keyof typeof ClientProtocols]).toBe(info);
    expect(ClientProtocolsProto[info.protoId]).toBe(info);
  }
});

it.each([
  ["GVG_ENTER", ClientProtocols.GVGEnter],
  ["GET_BATTLE_PASS_REWARDS", ClientProtocols.Get_Battle_pass_Rewards],
  ["FIGHT_DATA_CHECK", ClientProtocols.FightDataCheck],
  // The server spells some names differently.
  ["Server_Maintain", ClientProtocols.ServerMaintain],
  ["MOUNT_UPGRAND", ClientProtocols.Mount_Upgrade],
])("maps the ID of %s to its name, and back", (name, { protoId }) => {
  expect(CSMessageProto[`CS_PACKET_${name}`]).toEqual(protoId);
  expect(CSMessageProto[protoId]).toBe(`CS_PACKET_${name}`);
  expect(SCMessageProto[`SC_PACKET_${name}`]).toEqual(-protoId);
  expect(SCMessageProto[-protoId]).toBe(`SC_PACKET_${name}`);
});

it.each(messages)("transfers all fields of $className in both directions", (info) => {
  const createValue = (name: string, index: number) => ({ [name]: index, list: [5e12, "夏", null, 0.5] });
  const fields = Object.fromEntries(
    (info.param ?? []).map((name, index) => [name, createValue(name, index)]),
  );
  const frame = writeFrame(info.protoId, 7, pack(orderFields(info, fields)));
  expect(readRequest(splitFrames(frame).frames[0])).toMatchObject({ info, playerId: 7, fields });

  if (!info.response) return expect(() => readResponse(info, pack([]))).toThrow(info.className);
  const response = Object.fromEntries(info.response.map((name, index) => [name, createValue(name, index)]));
  expect(readResponse(info, pack(info.response.map((name) => response[name])))).toEqual(response);
});
