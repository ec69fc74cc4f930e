import { MIN_GROUP_MEMBERS } from "#scripts/game_data/rules/chat_rules";
import type { ChatFields, Long } from "#scripts/protocol/chat_codec";
import { CommonOpCode, emChatChannelType, GroupStatusType } from "#scripts/protocol/chat_codes";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError } from "./chat_handler";
import type { ChatService } from "./chat_service";
import type { ChatStore, Group } from "./chat_store";
import { checkGroupRate } from "./limits";

const { GroupStatusTypeNomal, GroupStatusTypeDissolve, GroupStatusTypeDelete } = GroupStatusType;

const MAX_MEMBERS = 50;
/** Maximum number of groups per player, including their own ones. */
export const MAX_GROUPS = 10;
const MAX_NAME_LENGTH = 30;

export const toChannelData = (
  channelId: string,
  { members, ...group }: Readonly<Group>,
): ChatFields<"ChannelData"> => ({
  channelBase: { channelId, channelType: emChatChannelType.GroupChat },
  group,
});

function notifyMembers(
  chat: ChatService,
  channelId: string,
  group: Readonly<Group>,
  receiverIds: readonly number[],
  JoinNew = false,
) {
  for (const id of receiverIds)
    chat.getClient(id)?.push("ChannelUpdatePush", { channelData: toChannelData(channelId, group), JoinNew });
}

const canJoinGroup = ({ store }: ChatService, id: number) => store.getMember(id).groups.length < MAX_GROUPS;

/** Returns the players among the first `MAX_MEMBERS` IDs who can still join a group, without duplicates. */
const getInvitableIds = (chat: ChatService, ids: readonly Long[]) =>
  [...new Set(ids.map(Number))]
    .slice(0, MAX_MEMBERS)
    .filter((id) => chat.players.getSummary(id) && canJoinGroup(chat, id));

/** Returns the members among these IDs, without duplicates. */
const filterMembers = ({ members }: Readonly<Group>, ids: readonly Long[]) =>
  [...new Set(ids.map(Number))].filter((id) => members.includes(id));

type Base = ChatFields<"CommonChannel"> | null;

function getJoinedGroup(client: ChatClient, base: Base, { store }: ChatService) {
  const channelId = base?.channelId ?? "";
  const group = store.getGroup(channelId);
  if (!group?.members.includes(client.id)) throw new ChatRequestError(CommonOpCode.NoChannelRecord);
  return { channelId, group };
}

function getManagedGroup(client: ChatClient, base: Base, chat: ChatService, allowsAdmins = false) {
  const { channelId, group } = getJoinedGroup(client, base, chat);
  const { owner, admins } = group;
  if (owner !== client.id && !(allowsAdmins && admins.includes(client.id)))
    throw new ChatRequestError(CommonOpCode.CommonPermissionDenied);
  checkGroupRate(client);
  return { channelId, group: chat.store.editGroup(channelId) };
}

/** Removes a player from a group. If the owner leaves, the member who joined first becomes the owner. */
export function leaveGroup({ id }: { id: number }, channelId: string, { store }: { store: ChatStore }) {
  if (!store.getGroup(channelId)?.members.includes(id)) return;
  const group = store.editGroup(channelId);
  store.removeFromGroup(channelId, [id]);
  if (group.members.length === 0) store.removeGroup(channelId);
  else if (group.owner === id) group.owner = group.members[0];
}

export const handlers: ChatHandlers = {
  CreateGroupReq(client, { name, pic, members: ids }, chat) {
    if (!canJoinGroup(chat, client.id)) throw new ChatRequestError(CommonOpCode.CommonStatusError);
    const others = getInvitableIds(chat, ids);
    if (others.length < MIN_GROUP_MEMBERS) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    checkGroupRate(client);
    const members = [...new Set([client.id, ...others])].slice(0, MAX_MEMBERS);
    const group: Group = {
      name: name.slice(0, MAX_NAME_LENGTH),
      pic: pic.slice(0, MAX_NAME_LENGTH),
      status: GroupStatusTypeNomal,
      owner: client.id,
      admins: [],
      members,
    };
    const channelId = chat.store.addGroup(client.appId, group);
    client.joinedChannels.add(channelId);
    notifyMembers(chat, channelId, group, members.slice(1), true);
    return { channelData: toChannelData(channelId, group) };
  },

  QueryGroupMemberReq: (client, { channelBase }, chat) => ({
    members: getJoinedGroup(client, channelBase, chat).group.members,
  }),

  ModifyChannelBaseInfoReq(client, { channelBase, fieldName, fieldValue }, chat) {
    const { channelId, group } = getManagedGroup(client, channelBase, chat, true);
    if (fieldName !== "name" || !fieldValue.trim())
      throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    group.name = fieldValue.trim().slice(0, MAX_NAME_LENGTH);
    notifyMembers(chat, channelId, group, group.members);
  },

  ModifyGroupMemberReq(client, { channelBase, add, userIds }, chat) {
    const { channelId, group } = getManagedGroup(client, channelBase, chat, true);
    if (add) {
      const isNew = (id: number) => !group.members.includes(id);
      const addedIds = getInvitableIds(chat, userIds)
        .filter(isNew)
        .slice(0, MAX_MEMBERS - group.members.length);
      chat.store.addToGroup(channelId, addedIds);
      return notifyMembers(chat, channelId, group, addedIds, true);
    }
    const removed = filterMembers(group, userIds).filter((id) => id !== group.owner);
    chat.store.removeFromGroup(channelId, removed);
    notifyMembers(chat, channelId, { ...group, status: GroupStatusTypeDelete }, removed);
  },

  ModifyGroupOwnerReq(client, { channelBase, owner }, chat) {
    const { channelId, group } = getManagedGroup(client, channelBase, chat);
    if (!group.members.includes(Number(owner))) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    group.owner = Number(owner);
    notifyMembers(chat, channelId, group, group.members);
  },

  ModifyGroupStatusReq(client, { channelBase, status }, chat) {
    const { channelId, group } = getManagedGroup(client, channelBase, chat);
    if (!(status in GroupStatusType)) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    group.status = status;
    notifyMembers(chat, channelId, group, group.members);
    if (status === GroupStatusTypeDissolve || status === GroupStatusTypeDelete)
      chat.store.removeGroup(channelId);
  },

  ModifyGroupAdminsReq(client, { channelBase, admins }, chat) {
    const { channelId, group } = getManagedGroup(client, channelBase, chat);
    group.admins = filterMembers(group, admins);
    notifyMembers(chat, channelId, group, group.members);
  },
};
