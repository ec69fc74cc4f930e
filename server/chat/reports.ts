import { clock } from "#engine/clock";
import { ChatReportReason, CommonOpCode } from "#scripts/protocol/chat_codes";
import { nextDay } from "#server/game/days";
import { type ChatHandlers, ChatRefusal } from "./chat_handler";
import type { Speaker } from "./speaker";

const REPORTS_A_DAY = 5;

/** What the player has reported today. */
const reportsOf = ({ member: { reports } }: Speaker) => (clock.now() < reports.until ? reports.about : []);

const leftOf = (speaker: Speaker) => REPORTS_A_DAY - reportsOf(speaker).length;

export const handlers: ChatHandlers = {
  MessageReportReq(speaker, { msgId, reportedUserId, source, reasons: told }, { book }) {
    const reasons = [...new Set(told)].filter((reason) => reason in ChatReportReason);
    const [messageId, about] = [Number(msgId), Number(reportedUserId)];
    const what = `${about} ${messageId || source}`;
    if (reportsOf(speaker).includes(what)) throw new ChatRefusal(CommonOpCode.ReportRepeat);
    if (leftOf(speaker) <= 0) throw new ChatRefusal(CommonOpCode.NoReportRemaining);
    book.openMember(speaker.id).reports = { until: nextDay(), about: [...reportsOf(speaker), what] };
    book.addReport({ ...{ by: speaker.id, about, messageId }, source, reasons, time: clock.now() });
    return { remainTimes: leftOf(speaker) };
  },

  ReportRemainReq: (speaker) => ({ remainTimes: leftOf(speaker) }),
};
