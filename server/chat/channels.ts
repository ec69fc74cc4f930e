import type { ChatFields } from "#scripts/protocol/chat_codec";
import { CommonOpCode, emChatChannelType, findPrivatePartner } from "#scripts/protocol/chat_codes";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, createFailure, createSuccess } from "./chat_handler";
import type { ChatService } from "./chat_service";
import { leaveGroup, toChannelData } from "./groups";
import { createChatConfig } from "./limits";
import { createSenderInfo } from "./profiles";

const { PrivateChat, GroupChat } = emChatChannelType;

/**
 * Returns the private conversations and groups to restore when a player connects, with the profiles of the
 * people in them.
 */
export function getInitialChannels(
  chat: ChatService,
  { appId, id, member, talks }: ChatClient,
): ChatFields<"InitPush"> {
  const otherIds = talks.flatMap((channelId) => findPrivatePartner(appId, channelId, id) ?? []);
  return {
    channelDataList: [
      ...talks.map((channelId) => ({ channelBase: { channelId, channelType: PrivateChat } })),
      ...member.groups.flatMap((channelId) => {
        const group = chat.store.getGroup(channelId);
        return group ? toChannelData(channelId, group) : [];
      }),
    ],
    sendUserMap: Object.fromEntries(otherIds.map((other) => [other, createSenderInfo(chat, other)])),
  };
}

/** Deletes a conversation for this player. The next message starts it again, without the old messages. */
function deleteConversation(client: ChatClient, channelId: string, { store }: ChatService) {
  if (client.getChannelType(channelId) !== PrivateChat) return;
  store.dropTalks(client.id, [channelId]);
  const last = store.getHeads(channelId).at(-1);
  const member = store.editMember(client.id);
  if (last) member.forgotten = { ...member.forgotten, [channelId]: last.id };
}

export const handlers: ChatHandlers = {
  WSPingReq() {},

  ConfigReq(client, { userInfo }) {
    client.language = userInfo?.language ?? "";
    return { config: createChatConfig(client.id) };
  },

  JoinChannelReq(client, { joinReqList }, chat) {
    const joinResultList = joinReqList.map(({ channelId, channelType }) => {
      const isMember = client.getChannelType(channelId) === channelType;
      // Private conversations need no subscription, because any two players can have one.
      if (isMember && channelType !== PrivateChat) client.joinedChannels.add(channelId);
      const result = isMember
        ? createSuccess(CommonOpCode.JoinNew)
        : createFailure(CommonOpCode.ChannelTypeInvalid);
      return { result, channelId, channelType };
    });
    chat.onSubscribed();
    return { joinResultList };
  },

  ExitChannelReq(client, request, chat) {
    const channelList = request.channelList.map(({ channelId, channelType }) => {
      client.joinedChannels.delete(channelId);
      if (channelType === PrivateChat) deleteConversation(client, channelId, chat);
      if (channelType === GroupChat) leaveGroup(client, channelId, chat);
      return { result: createSuccess(CommonOpCode.ExistSuccess), channelId, channelType };
    });
    return { channelList };
  },
};
