import { clock } from "#engine/clock";
import { ChatReportReason, CommonOpCode } from "#scripts/protocol/chat_codes";
import { getDayEnd } from "#server/game/days";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError } from "./chat_handler";

const MAX_REPORTS_PER_DAY = 5;

/** Returns today's reports by the player, each as a string with the reported user and message. */
const getTodaysReports = ({ member: { reports } }: ChatClient) =>
  clock.now() < reports.until ? reports.about : [];

const countReportsLeft = (client: ChatClient) => MAX_REPORTS_PER_DAY - getTodaysReports(client).length;

export const handlers: ChatHandlers = {
  MessageReportReq(client, { msgId, reportedUserId, source, reasons: givenReasons }, { store }) {
    const reasons = [...new Set(givenReasons)].filter((reason) => reason in ChatReportReason);
    const messageId = Number(msgId);
    const reportedId = Number(reportedUserId);
    const report = `${reportedId} ${messageId || source}`;
    if (getTodaysReports(client).includes(report)) throw new ChatRequestError(CommonOpCode.ReportRepeat);
    if (countReportsLeft(client) <= 0) throw new ChatRequestError(CommonOpCode.NoReportRemaining);
    store.editMember(client.id).reports = {
      until: getDayEnd(),
      about: [...getTodaysReports(client), report],
    };
    store.addReport({ by: client.id, about: reportedId, messageId, source, reasons, time: clock.now() });
    return { remainTimes: countReportsLeft(client) };
  },

  ReportRemainReq: (client) => ({ remainTimes: countReportsLeft(client) }),
};
