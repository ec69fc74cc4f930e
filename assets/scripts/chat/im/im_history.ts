import { emMessageChangePath, isDynamicChannel } from "#scripts/commons/chat/im_models";
import type { Long } from "#scripts/protocol/chat_codec";
import { emChatChannelType } from "#scripts/protocol/chat_codes";
import { DEFAULT_HISTORY_COUNT, DEFAULT_REFRESH_COUNT } from "./im_config";
import type { IMListeners } from "./im_listeners";
import { IMLog } from "./im_log";
import { ResponseError } from "./im_response";
import type { IMSession } from "./im_session";

/** Loads earlier messages, a limited number per request. */
export class IMHistory {
  constructor(
    private readonly session: IMSession,
    private readonly listeners: IMListeners,
  ) {}

  isChannelInHistory(channelId: string) {
    return this.session.chatData.isInHistory(channelId);
  }

  getReqHistoryCount(type: number, channelId: string, wanted: number) {
    const limit = this.session.getChannelHistoryCount(type) ?? DEFAULT_HISTORY_COUNT;
    const remaining = limit - this.session.chatData.getCurrentShowMessageNum(channelId);
    return Math.max(Math.min(wanted, remaining), 0);
  }

  async reqHistoryMsgIdsAfterJoin() {
    this.session.mustBeLogin();
    const joinedChannels = this.session.channelData.channelIds;
    await this.reqHistoryMsgIdsByChannelId(joinedChannels.map(({ channelId }) => channelId));
    const logError = (error: unknown) => IMLog.log("loading the history failed:", error);
    for (const type of new Set(joinedChannels.map(({ channelType }) => channelType))) {
      if (type === emChatChannelType.InvalidChannelType) continue;
      const ids = joinedChannels.flatMap(({ channelType, channelId }) =>
        channelType === type ? channelId : [],
      );
      if (isDynamicChannel(type)) this.reqHistoryMsgByChannelIds(type, ids).catch(logError);
      else for (const id of ids) this.reqHistoryMsgByChannelId(type, id).catch(logError);
    }
  }

  async reqHistoryMsgIdsByChannelId(channelIds: string[]) {
    this.session.mustBeLogin();
    return this.reqHistoryMsgIds(Object.fromEntries(channelIds.map((id) => [id, 0])));
  }

  async reqHistoryMsgIds(channelMsgIdMap: Record<string, number>) {
    const response = await this.session.request("HistoryMsgIdReq", { channelMsgIdMap, needReadMark: false });
    if (response.channelMsgList.length === 0) throw response;
    this.session.chatData.setHistoryChannelMsgIdList(response.channelMsgList);
    return response;
  }

  async reqHistoryMsgByChannelId(type: number, channelId: string) {
    this.session.mustBeLogin();
    const count = this.getPageSize(type, channelId);
    if (count === 0) throw ResponseError.sdkNoHistoryError;
    const findIds = () => this.session.chatData.getHistoryChannelMsgIdsByIndex(channelId, count);
    let ids = findIds();
    if (!ids) {
      await this.reqHistoryMsgIdsByChannelId([channelId]).catch(() => {});
      ids = findIds();
    }
    if (!ids?.length) throw ResponseError.sdkNoHistoryError;
    return this.reqHistoryMsg(type, ids);
  }

  async reqHistoryMsgByChannelIds(type: number, channelIds: string[]) {
    this.session.mustBeLogin();
    const ids = channelIds.filter(Boolean).flatMap((channelId) => {
      const count = this.getPageSize(type, channelId);
      return (count && this.session.chatData.getHistoryChannelMsgIdsByIndex(channelId, count)) || [];
    });
    return this.reqHistoryMsg(type, ids);
  }

  /** Loads the messages just before the oldest stored one. */
  async reqHistoryMsgByLastChatId(type: number, channelId: string) {
    this.session.mustBeLogin();
    const count = this.getPageSize(type, channelId);
    const ids = count && this.session.chatData.getHistoryChannelMsgIdsByLastChatId(channelId, count);
    if (!ids || ids.length === 0) throw ResponseError.sdkNoHistoryError;
    return this.reqHistoryMsg(type, ids);
  }

  async reqHistoryMsg(type: number, msgIdList: Long[]) {
    const response = await this.session.request("HistoryMsgReq", { msgIdList });
    if (!response.result?.success) throw response;
    const { Init_History } = emMessageChangePath;
    for (const [channelId, messages] of this.session.chatData.setHistoryChannelMsgList(response))
      this.listeners.onChatMessageChange(
        type,
        channelId,
        Init_History,
        messages,
        undefined,
        undefined,
        response.result,
      );
    return response;
  }

  private getPageSize(type: number, channelId: string) {
    const wanted = this.session.config.historyRefreshCount[type] ?? DEFAULT_REFRESH_COUNT;
    return this.getReqHistoryCount(type, channelId, wanted);
  }
}
