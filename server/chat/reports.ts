import { clock } from "#engine/clock";
import { ChatReportReason, CommonOpCode } from "#scripts/protocol/chat_codes";
import { dayEnd } from "#server/game/days";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError } from "./chat_handler";

const MAX_REPORTS_PER_DAY = 5;

/** Returns today's reports by the player, each as a string with the reported user and message. */
const reportsOf = ({ member: { reports } }: ChatClient) => (clock.now() < reports.until ? reports.about : []);

const reportsLeft = (speaker: ChatClient) => MAX_REPORTS_PER_DAY - reportsOf(speaker).length;

export const handlers: ChatHandlers = {
  MessageReportReq(speaker, { msgId, reportedUserId, source, reasons: givenReasons }, { store }) {
    const reasons = [...new Set(givenReasons)].filter((reason) => reason in ChatReportReason);
    const messageId = Number(msgId);
    const reportedId = Number(reportedUserId);
    const report = `${reportedId} ${messageId || source}`;
    if (reportsOf(speaker).includes(report)) throw new ChatRequestError(CommonOpCode.ReportRepeat);
    if (reportsLeft(speaker) <= 0) throw new ChatRequestError(CommonOpCode.NoReportRemaining);
    store.editMember(speaker.id).reports = { until: dayEnd(), about: [...reportsOf(speaker), report] };
    store.addReport({ by: speaker.id, about: reportedId, messageId, source, reasons, time: clock.now() });
    return { remainTimes: reportsLeft(speaker) };
  },

  ReportRemainReq: (speaker) => ({ remainTimes: reportsLeft(speaker) }),
};
