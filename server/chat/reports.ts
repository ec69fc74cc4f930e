import { clock } from "#engine/clock";
import { ChatReportReason, CommonOpCode } from "#scripts/protocol/chat_codes";
import { dayEnd } from "#server/game/days";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError } from "./chat_handler";

const MAX_REPORTS_PER_DAY = 5;

/** Returns today's reports by the player, each as a string with the reported user and message. */
const reportsOf = ({ member: { reports } }: ChatClient) => (clock.now() < reports.until ? reports.about : []);

const leftOf = (speaker: ChatClient) => MAX_REPORTS_PER_DAY - reportsOf(speaker).length;

export const handlers: ChatHandlers = {
  MessageReportReq(speaker, { msgId, reportedUserId, source, reasons: told }, { book }) {
    const reasons = [...new Set(told)].filter((reason) => reason in ChatReportReason);
    const messageId = Number(msgId);
    const about = Number(reportedUserId);
    const what = `${about} ${messageId || source}`;
    if (reportsOf(speaker).includes(what)) throw new ChatRequestError(CommonOpCode.ReportRepeat);
    if (leftOf(speaker) <= 0) throw new ChatRequestError(CommonOpCode.NoReportRemaining);
    book.editMember(speaker.id).reports = { until: dayEnd(), about: [...reportsOf(speaker), what] };
    book.addReport({ by: speaker.id, about, messageId, source, reasons, time: clock.now() });
    return { remainTimes: leftOf(speaker) };
  },

  ReportRemainReq: (speaker) => ({ remainTimes: leftOf(speaker) }),
};
