import { clock } from "#engine/clock";
import { ChatReportReason, CommonOpCode } from "#scripts/protocol/chat_codes";
import { getDayEnd } from "#server/game/days";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError } from "./chat_handler";
import type { ChatStore } from "./chat_store";

const MAX_REPORTS_PER_DAY = 5;

/** Returns today's reports by the player, each as a string with the reported user and message. */
const getTodaysReports = ({ member: { reports } }: ChatClient) =>
  clock.now() < reports.until ? reports.about : [];

const countReportsLeft = (client: ChatClient) => MAX_REPORTS_PER_DAY - getTodaysReports(client).length;

/** Returns a message's text if the reported player has written it, and the reporter can see it. */
function findContent(client: ChatClient, messageId: number, reportedId: number, store: ChatStore) {
  const message = store.getMessage(messageId);
  if (message?.sender !== reportedId || client.getChannelType(message.channelId) === undefined)
    return undefined;
  return client.canSee(message.channelId, message) ? message.content : undefined;
}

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
    // Keep the text, because the channel soon deletes the message.
    const content = findContent(client, messageId, reportedId, store);
    store.addReport({
      by: client.id,
      about: reportedId,
      messageId,
      source,
      reasons,
      time: clock.now(),
      ...(content !== undefined && { content }),
    });
    return { remainTimes: countReportsLeft(client) };
  },

  ReportRemainReq: (client) => ({ remainTimes: countReportsLeft(client) }),
};
