import { ClientProtocolsProto, type MessageName } from "#scripts/protocol/client_protocols";
import { unpack } from "#scripts/protocol/message_pack";
import { logAnswer, logOutcome } from "./answer_log";
import { type AiHandler, ClientBase } from "./client_base";

type Robot = NonNullable<AiHandler["_gvgStateMachine"]>;
type RobotStep = Exclude<keyof Robot, "doGvgConnect">;

/** The bot's method for each response, by message name. */
const steps: Readonly<Record<string, RobotStep | undefined>> = {
  GVGRegiser: "doRegisterRespMsg",
  GVGMarch: "doMarchRespMsg",
  GVGSetLineup: "doLineupRespMsg",
  GVGSpeedUpMarch: "doSpeedUpRespMsg",
  GVGBroadcast: "doBroadcastRespMsg",
  GVGFightPlayer: "doPvpPlayerRespMsg",
  GVGFightCity: "doPvpCityRespMsg",
} satisfies Partial<Record<MessageName, RobotStep>>;

/** Handles guild-war responses for headless clients. */
export const GVGMessageHandler = {
  handleGVGMessage(clientId: number, _hostValue: unknown, messageId: number, body: Uint8Array) {
    const name = ClientProtocolsProto[-messageId]?.className ?? "";
    const step = steps[name];
    if (!step) {
      logAnswer(clientId, messageId, body, "other message response >>>");
      return;
    }
    const answer = [unpack(body)].flat();
    const robot = ClientBase._clients[clientId]?._ai_handler?._gvgStateMachine;
    if (robot) robot[step](answer);
    else logOutcome(name, clientId, answer[0] === 0, answer[0]);
  },
};
