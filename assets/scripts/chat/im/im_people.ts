import type { SenderInfo, UserInfo } from "#scripts/commons/chat/im_models";
import { type Long, toLong } from "#scripts/protocol/chat_codec";
import { type ChatReportReason, SYSTEM_USER_ID } from "#scripts/protocol/chat_codes";
import type { IMSession } from "./im_session";

/** A user ID, in the format of the game or of the chat. */
export type UserId = Long | number | string;

export interface Report {
  messageId: UserId;
  userId: UserId;
  userName: string;
  headPic: string;
  /** Channel type, or one of the `REPORT_SOURCE_` numbers. */
  source: number;
  channelId: string;
  reasons: ChatReportReason[];
}

/** Profiles of other players, and reports about them. */
export class IMPeople {
  constructor(private readonly session: IMSession) {}

  async reqUserList(userIdList: Long[]): Promise<UserInfo[]> {
    this.session.mustBeLogin();
    const { resultList } = await this.session.request("UserInfoReq", { userIdList });
    return resultList.flatMap(({ result, userInfo }) => (result?.success && userInfo) || []);
  }

  async reqUserInfo(userId: Long): Promise<UserInfo | undefined> {
    return (await this.reqUserList([userId]))[0];
  }

  async searchUsers(key: string, serverIds: number[] = []) {
    return (await this.session.request("UserSearchReq", { appId: this.session.appId, key, serverIds })).users;
  }

  getSenderInfoFromCache(userId: UserId) {
    return this.session.chatData.getUserInfo(userId);
  }

  /**
   * Returns the sender from the cache. If it isn't there, requests the user's profile, which has fewer
   * fields.
   */
  async getSenderInfo(userId: UserId): Promise<SenderInfo | UserInfo | undefined> {
    return this.getSenderInfoFromCache(userId) ?? this.reqUserInfo(toLong(userId));
  }

  recordSenderInfo(userInfo: UserInfo) {
    const { userId } = userInfo;
    const senderInfo = { userId, userInfo, serverUserInfo: { userId, userTitle: "" } };
    this.session.chatData.recordSenderInfo({ senderInfo });
  }

  isSelf(userId?: UserId | null) {
    return Boolean(userId) && String(userId) === String(this.session.userId);
  }

  getSystemUid() {
    return SYSTEM_USER_ID;
  }

  isSystemUid(userId: UserId) {
    return Number(userId) === SYSTEM_USER_ID;
  }

  // Reports. Both methods resolve to the number of reports that the player has left.

  async reqReport({ messageId, userId, ...report }: Report) {
    const who = { msgId: toLong(messageId), reportedUserId: toLong(userId) };
    return (await this.session.request("MessageReportReq", { ...who, ...report })).remainTimes;
  }

  async reqReportRemainTimes(userId: UserId) {
    return (await this.session.request("ReportRemainReq", { userId: toLong(userId) })).remainTimes;
  }
}
