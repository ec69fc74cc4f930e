import { BaseLog } from "#scripts/protocol/base_log";
import { ClientProtocols, ClientProtocolsProto, type MessageName } from "#scripts/protocol/client_protocols";
import { unpack, unpackNestedDocument } from "#scripts/protocol/message_pack";
import { ClientBase } from "./client_base";
import { notifyHost } from "./client_callback";
import { host } from "./headless_globals";
import { handleLogin } from "./headless_login";
import { loggedResponses } from "./logged_responses";
import { getReplays } from "./replays";
import { logOutcome, logResponse } from "./response_log";

type ResponseHandler = (clientId: number, response: readonly unknown[]) => void;

/** Error code for players who are already in a guild. Counts as success here. */
const ALREADY_IN_GUILD = 1762;
const MIN_WAR_ID = 2000;

/** Unpacks a nested value if it is still packed. */
const unpackIfPacked = (value: unknown) =>
  value instanceof Uint8Array ? unpackNestedDocument(value) : value;

function playReplay(report: unknown) {
  const records = unpackIfPacked(report);
  if (Array.isArray(records) && records.length >= 2) getReplays()?.play(records);
  else BaseLog.w("fight result without a report");
}

const handlers: Readonly<Record<string, ResponseHandler | undefined>> = {
  Login: handleLogin,

  SynData(clientId, [delta]) {
    ClientBase._clients[clientId]?._player?.MsgReadFromBuffer(delta as Uint8Array);
  },

  AccFightResult(clientId, [result, report]) {
    BaseLog.i("server fight", clientId, result);
    playReplay(report);
  },

  LampFightResult(clientId, [result, report, damage]) {
    BaseLog.i("lamp fight", clientId, result, damage);
    playReplay(report);
  },

  ChanmpionFightResult(_clientId, [, rounds]) {
    for (const [, , report] of (unpackIfPacked(rounds) ?? []) as unknown[][]) playReplay(report);
  },

  GuildCreate(clientId, [code]) {
    const isDone = code === 0 || code === ALREADY_IN_GUILD;
    logOutcome("guild create", clientId, isDone, code);
    if (!isDone || !host.GlobalDict) return;
    host.GlobalDict.GVG ??= {};
    host.GlobalDict.GVG[clientId] = ClientBase._clients[clientId]?._player;
  },

  GuildJoin(clientId, [code]) {
    logOutcome("guild join", clientId, code === 0 || code === ALREADY_IN_GUILD, code);
  },

  GVGSignUp(clientId, [code]) {
    logOutcome("guild war sign-up", clientId, code === 0, code);
  },

  GVGEnter(clientId, response) {
    const bot = ClientBase._clients[clientId]?._ai_handler?._gvgStateMachine;
    if (bot) {
      bot.doEnterRespMsg(response);
      return;
    }
    const [war, code] = response;
    logOutcome("guild war", clientId, code === 0, code);
    if (code !== 0 && Number(war) >= MIN_WAR_ID) notifyHost("gvg_connect", 1, 1, code);
  },

  ArenaRankInfo(clientId, [ranking, score]) {
    BaseLog.i("arena", clientId, "ranking", ranking, "score", score);
  },

  ArenaChallenge(clientId, [won, lost, result]) {
    BaseLog.i("arena", clientId, "won", won, "lost", lost, "result", result);
  },

  ArenaRefreshList() {},
} satisfies Partial<Record<MessageName, ResponseHandler>>;

/** Handles the game's responses for headless clients. */
export const MessageHandler = {
  handleMessage(clientId: number, messageId: number, body: Uint8Array) {
    const name = ClientProtocolsProto[-messageId]?.className ?? "";
    const handler = handlers[name];
    if (handler) handler(clientId, [unpack(body)].flat());
    else if (loggedResponses.has(name) || messageId === ClientProtocols.Login.protoId)
      logResponse(clientId, messageId, body);
    else {
      ClientBase.ErrorLogger("recieve a error message");
      logResponse(clientId, messageId, body, "other message response >>>");
    }
  },
};
