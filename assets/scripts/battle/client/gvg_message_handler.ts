import { ClientProtocolsProto, type MessageName } from "#scripts/protocol/client_protocols";
import { unpack } from "#scripts/protocol/message_pack";
import { type AiHandler, ClientBase } from "./client_base";
import { logOutcome, logResponse } from "./response_log";

type Bot = NonNullable<AiHandler["_gvgStateMachine"]>;
type BotMethod = Exclude<keyof Bot, "doGvgConnect">;

/** The bot's method for each response, by message name. */
const methodsByMessage: Readonly<Record<string, BotMethod | undefined>> = {
  GVGRegiser: "doRegisterRespMsg",
  GVGMarch: "doMarchRespMsg",
  GVGSetLineup: "doLineupRespMsg",
  GVGSpeedUpMarch: "doSpeedUpRespMsg",
  GVGBroadcast: "doBroadcastRespMsg",
  GVGFightPlayer: "doPvpPlayerRespMsg",
  GVGFightCity: "doPvpCityRespMsg",
} satisfies Partial<Record<MessageName, BotMethod>>;

/** Handles guild-war responses for headless clients. */
export const GVGMessageHandler = {
  handleGVGMessage(clientId: number, _hostValue: unknown, messageId: number, body: Uint8Array) {
    const name = ClientProtocolsProto[-messageId]?.className ?? "";
    const method = methodsByMessage[name];
    if (!method) {
      logResponse(clientId, messageId, body, "other message response >>>");
      return;
    }
    const response = [unpack(body)].flat();
    const bot = ClientBase._clients[clientId]?._ai_handler?._gvgStateMachine;
    if (bot) bot[method](response);
    else logOutcome(name, clientId, response[0] === 0, response[0]);
  },
};
