import { BaseLog } from "#scripts/protocol/base_log";
import { ClientProtocols, ClientProtocolsProto, type MessageName } from "#scripts/protocol/client_protocols";
import { unpack, unpackInner } from "#scripts/protocol/message_pack";
import { logAnswer, logOutcome } from "./answer_log";
import { ClientBase } from "./client_base";
import { notifyHost } from "./client_callback";
import { host } from "./headless_globals";
import { handleLogin } from "./headless_login";
import { loggedAnswers } from "./logged_answers";
import { replays } from "./replays";

type AnswerHandler = (clientId: number, answer: readonly unknown[]) => void;

/** Error code for players who are already in a guild. Counts as success here. */
const ALREADY_IN_GUILD = 1762;
const MIN_WAR_ID = 2000;

/** Unpacks a nested value if it is still packed. */
const opened = (value: unknown) => (value instanceof Uint8Array ? unpackInner(value) : value);

function replay(report: unknown) {
  const records = opened(report);
  if (Array.isArray(records) && records.length >= 2) replays()?.play(records);
  else BaseLog.w("fight result without a report");
}

const handlers: Readonly<Record<string, AnswerHandler | undefined>> = {
  Login: handleLogin,

  SynData(clientId, [delta]) {
    ClientBase._clients[clientId]?._player?.MsgReadFromBuffer(delta as Uint8Array);
  },

  AccFightResult(clientId, [result, report]) {
    BaseLog.i("server fight", clientId, result);
    replay(report);
  },

  LampFightResult(clientId, [result, report, damage]) {
    BaseLog.i("lamp fight", clientId, result, damage);
    replay(report);
  },

  ChanmpionFightResult(_clientId, [, rounds]) {
    for (const [, , report] of (opened(rounds) ?? []) as unknown[][]) replay(report);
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

  GVGEnter(clientId, answer) {
    const robot = ClientBase._clients[clientId]?._ai_handler?._gvgStateMachine;
    if (robot) {
      robot.doEnterRespMsg(answer);
      return;
    }
    const [war, code] = answer;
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
} satisfies Partial<Record<MessageName, AnswerHandler>>;

/** Handles the game's responses for headless clients. */
export const MessageHandler = {
  handleMessage(clientId: number, messageId: number, body: Uint8Array) {
    const name = ClientProtocolsProto[-messageId]?.className ?? "";
    const handler = handlers[name];
    if (handler) handler(clientId, [unpack(body)].flat());
    else if (loggedAnswers.has(name) || messageId === ClientProtocols.Login.protoId)
      logAnswer(clientId, messageId, body);
    else {
      ClientBase.ErrorLogger("recieve a error message");
      logAnswer(clientId, messageId, body, "other message response >>>");
    }
  },
};
