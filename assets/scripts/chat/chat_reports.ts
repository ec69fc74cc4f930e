import { bus } from "#scripts/client_core/modules/business";
import type { MessageInfo } from "#scripts/commons/chat/im_models";
import { type ChatReportReason, CommonOpCode } from "#scripts/protocol/chat_codes";
import { checkErrCode } from "./chat_errors";
import { ChatLog } from "./chat_log";
import type { IMResponse } from "./im/im_response";
import type { IMSdk } from "./im/im_sdk";

const MAX_REPORTS = 5;

/** Reports messages, up to a daily limit. */
export class ChatReports {
  private _reportRemainingTimes = MAX_REPORTS;

  constructor(private readonly sdk: IMSdk) {}

  /** Resolves to the number of reports that are left. An error has already been shown to the player. */
  async report(message: MessageInfo, reasons: ChatReportReason[]) {
    const { senderUserId = 0, channelType = 0, channelId = "" } = message.commonPart ?? {};
    const { userName = "", userPic = "" } = bus.FriendsMgr.getChatUserInfoFromId(senderUserId) ?? {};
    const messageId = message.serverPart?.messageId ?? 0;
    const reportedMessage = { messageId, userId: senderUserId, userName, headPic: userPic };
    try {
      const remainingCount = await this.sdk.reqReport({
        ...reportedMessage,
        source: channelType,
        channelId,
        reasons,
      });
      this._reportRemainingTimes = remainingCount;
      return remainingCount;
    } catch (error) {
      if ((error as IMResponse).errCode === CommonOpCode.NoReportRemaining) this._reportRemainingTimes = 0;
      checkErrCode(error as IMResponse);
      throw error;
    }
  }

  getReportRemainingTimes() {
    return this._reportRemainingTimes;
  }

  async updateReportRemainTimes() {
    try {
      this._reportRemainingTimes = await this.sdk.reqReportRemainTimes(this.sdk.userId);
    } catch (error) {
      ChatLog.log("loading the number of remaining reports failed:", error);
    }
  }

  clear() {
    this._reportRemainingTimes = MAX_REPORTS;
  }
}
