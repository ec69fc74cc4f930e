import type { ChatFields } from "#scripts/protocol/chat_codec";
import { CommonOpCode, emChatChannelType, findPrivatePartner } from "#scripts/protocol/chat_codes";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, failure, success } from "./chat_handler";
import type { ChatService } from "./chat_service";
import { groupData, leaveGroup } from "./groups";
import { chatConfigFor } from "./limits";
import { senderOf } from "./profiles";

const { PrivateChat, GroupChat } = emChatChannelType;

/**
 * Returns the private conversations and groups to restore when a player connects, with the profiles of the
 * people in them.
 */
export function ownChannels(
  chat: ChatService,
  { appId, id, member, talks }: ChatClient,
): ChatFields<"InitPush"> {
  const others = talks.flatMap((channelId) => findPrivatePartner(appId, channelId, id) ?? []);
  return {
    channelDataList: [
      ...talks.map((channelId) => ({ channelBase: { channelId, channelType: PrivateChat } })),
      ...member.groups.flatMap((channelId) => {
        const group = chat.store.group(channelId);
        return group ? groupData(channelId, group) : [];
      }),
    ],
    sendUserMap: Object.fromEntries(others.map((other) => [other, senderOf(chat, other)])),
  };
}

/** Deletes a conversation for this player. It starts again with the next message. */
function forgetTalk(speaker: ChatClient, channelId: string, { store }: ChatService) {
  if (speaker.typeOf(channelId) !== PrivateChat) return;
  store.dropTalks(speaker.id, [channelId]);
  const last = store.headsIn(channelId).at(-1);
  const member = store.editMember(speaker.id);
  if (last) member.forgotten = { ...member.forgotten, [channelId]: last.id };
}

export const handlers: ChatHandlers = {
  WSPingReq() {},

  ConfigReq(speaker, { userInfo }) {
    speaker.language = userInfo?.language ?? "";
    return { config: chatConfigFor(speaker.id) };
  },

  JoinChannelReq(speaker, { joinReqList }, chat) {
    const joinResultList = joinReqList.map(({ channelId, channelType }) => {
      const isMember = speaker.typeOf(channelId) === channelType;
      // Private conversations need no subscription, because any two players can have one.
      if (isMember && channelType !== PrivateChat) speaker.joined.add(channelId);
      const result = isMember ? success(CommonOpCode.JoinNew) : failure(CommonOpCode.ChannelTypeInvalid);
      return { result, channelId, channelType };
    });
    chat.onSubscribed();
    return { joinResultList };
  },

  ExitChannelReq(speaker, request, chat) {
    const channelList = request.channelList.map(({ channelId, channelType }) => {
      speaker.joined.delete(channelId);
      if (channelType === PrivateChat) forgetTalk(speaker, channelId, chat);
      if (channelType === GroupChat) leaveGroup(speaker, channelId, chat);
      return { result: success(CommonOpCode.ExistSuccess), channelId, channelType };
    });
    return { channelList };
  },
};
