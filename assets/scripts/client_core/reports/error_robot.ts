import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { Engine } from "#scripts/client_core/modules/engine";
import { HTTP } from "#scripts/client_core/network/http";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";

/** Chats that the developers read. Each has its own token. */
export type ErrorChat = "debug" | "online" | "special" | "payment";

@regSysConfig("ExceptionHandler")
class ExceptionSwitches {
  /** URL of the bot that posts to the chats. */
  errReportUrl = "";
}

const isTester = () => {
  const testers: unknown = SystemInfo.debugErrReportUID;
  return (
    Array.isArray(testers) && [UserInfo.userId, Number(UserInfo.roleId)].some((id) => testers.includes(id))
  );
};

/** Returns the chat for a problem of this player. */
export function chooseChat(isSpecial = false): ErrorChat {
  if (DEBUG_MODEL || isTester() || !SystemInfo.isOnline()) return "debug";
  return isSpecial ? "special" : "online";
}

export function sendText(chat: ErrorChat, content: string) {
  post(chat, { msgtype: "text", text: { content } });
}

/** Posts a link to a page that shows the stack trace. `header` says who had the error, and where. */
export function sendLink(chat: ErrorChat, error: { message: string; stack: string }, header: string) {
  const text = error.message + error.stack;
  const query = ComUtils.dataToUrlStr({
    prj: "Blop",
    p: $platform,
    os: Engine.getOS(),
    v: SystemInfo.version,
    stack: `${header}\n${text}`,
  });
  post(chat, {
    msgtype: "link",
    link: {
      title: `${SystemInfo.version},${summarize(text)}`,
      text: `${findFunctionNames(text)}(｡ ́︿ ̀｡) 前端异常`,
      messageUrl: `${SystemInfo.errReport.link}?${query}`,
    },
  });
}

/** Posts a message to a chat. Does nothing without the bot's URL or the chat's token. */
function post(chat: ErrorChat, message: object) {
  const tokens: Record<ErrorChat, string> = {
    debug: SystemInfo.debugErrReportToken,
    online: SystemInfo.onlineErrReportToken,
    special: SystemInfo.specialErrReportToken,
    payment: SystemInfo.onlinePayErrReportToken,
  };
  const token = tokens[chat];
  if (!SystemInfo.errReportUrl || !token) return;
  const address = HTTP.urlJoinParams(SystemInfo.errReportUrl, { access_token: token });
  HTTP.post(address, { headers: "application/json" }, message);
}

/** Summarizes an error in one line. Leaves out the first two lines, unless there are no others. */
function summarize(text: string) {
  const lines = text.split("\n");
  const [first, ...rest] = lines.length > 2 ? lines.slice(2) : lines;
  return [first.slice(first.indexOf(":") + 1), ...rest].join(" ").replace(/\s+/g, " ");
}

/** Returns the function names in a stack, in either of the two formats that browsers use. */
function findFunctionNames(text: string) {
  for (const pattern of [/\sat\s+(\S+)\s+\(/g, /\s(\S+?)@/g]) {
    const names = [...text.matchAll(pattern)].map(([, name]) => name);
    if (names.length > 0) return names.join(",");
  }
  return "";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ExceptionSwitches {}
}
