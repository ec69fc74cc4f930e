import { SCMessageProto } from "#scripts/protocol/message_ids";
import { unpack } from "#scripts/protocol/message_pack";
import { logAnswer, logOutcome } from "./answer_log";
import { type AiHandler, ClientBase } from "./client_base";

type Robot = NonNullable<AiHandler["_gvgStateMachine"]>;
type RobotStep = Exclude<keyof Robot, "doGvgConnect">;

/** Which step of a robot an answer belongs to. */
const steps: Readonly<Record<number, RobotStep | undefined>> = {
  [SCMessageProto.SC_PACKET_GVG_REGISTER]: "doRegisterRespMsg",
  [SCMessageProto.SC_PACKET_GVG_MARCH]: "doMarchRespMsg",
  [SCMessageProto.SC_PACKET_GVG_SET_LINEUP]: "doLineupRespMsg",
  [SCMessageProto.SC_PACKET_GVG_SPEED_UP_MARCH]: "doSpeedUpRespMsg",
  [SCMessageProto.SC_PACKET_GVG_BROADCAST]: "doBroadcastRespMsg",
  [SCMessageProto.SC_PACKET_GVG_FIGHT_PLAYER]: "doPvpPlayerRespMsg",
  [SCMessageProto.SC_PACKET_GVG_FIGHT_CITY]: "doPvpCityRespMsg",
};

/** What a client without a picture does with the answers of a guild war. */
export const GVGMessageHandler = {
  handleGVGMessage(clientId: number, _hostValue: unknown, messageId: number, body: Uint8Array) {
    const step = steps[messageId];
    if (!step) {
      logAnswer(clientId, messageId, body, "other message response >>>");
      return;
    }
    const answer = [unpack(body)].flat();
    const robot = ClientBase._clients[clientId]?._ai_handler?._gvgStateMachine;
    if (robot) robot[step](answer);
    else logOutcome(SCMessageProto[messageId], clientId, answer[0] === 0, answer[0]);
  },
};
