import { MIN_GROUP_MEMBERS } from "#scripts/game_data/rules/chat_rules";
import type { ChatFields, Long } from "#scripts/protocol/chat_codec";
import { CommonOpCode, emChatChannelType, GroupStatusType } from "#scripts/protocol/chat_codes";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError } from "./chat_handler";
import type { ChatService } from "./chat_service";
import type { Group } from "./chat_store";
import { checkGroupRate } from "./limits";

const { GroupStatusTypeNomal, GroupStatusTypeDissolve, GroupStatusTypeDelete } = GroupStatusType;

const MAX_MEMBERS = 50;
/** Maximum number of groups per player, including their own ones. */
export const MAX_GROUPS = 10;
const MAX_NAME_LENGTH = 30;

export const groupData = (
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
  listeners: readonly number[],
  JoinNew = false,
) {
  for (const id of listeners)
    chat.speaker(id)?.push("ChannelUpdatePush", { channelData: groupData(channelId, group), JoinNew });
}

const hasRoom = ({ store }: ChatService, id: number) => store.member(id).groups.length < MAX_GROUPS;

/** Returns the players among the first `MAX_MEMBERS` IDs who can still join a group, without duplicates. */
const invitablePlayers = (chat: ChatService, ids: readonly Long[]) =>
  [...new Set(ids.map(Number))]
    .slice(0, MAX_MEMBERS)
    .filter((id) => chat.players.summaryOf(id) && hasRoom(chat, id));

/** Returns the members among these IDs, without duplicates. */
const membersAmong = ({ members }: Readonly<Group>, ids: readonly Long[]) =>
  [...new Set(ids.map(Number))].filter((id) => members.includes(id));

type Base = ChatFields<"CommonChannel"> | null;

function groupOf(speaker: ChatClient, base: Base, { store }: ChatService) {
  const channelId = base?.channelId ?? "";
  const group = store.group(channelId);
  if (!group?.members.includes(speaker.id)) throw new ChatRequestError(CommonOpCode.NoChannelRecord);
  return { channelId, group };
}

function managedGroup(speaker: ChatClient, base: Base, chat: ChatService, byAdmins = false) {
  const { channelId, group } = groupOf(speaker, base, chat);
  const { owner, admins } = group;
  if (owner !== speaker.id && !(byAdmins && admins.includes(speaker.id)))
    throw new ChatRequestError(CommonOpCode.CommonPermissionDenied);
  checkGroupRate(speaker);
  return { channelId, group: chat.store.editGroup(channelId) };
}

/** Removes a player from a group. If the owner leaves, the member who joined first becomes the owner. */
export function leaveGroup({ id }: ChatClient, channelId: string, { store }: ChatService) {
  if (!store.group(channelId)?.members.includes(id)) return;
  const group = store.editGroup(channelId);
  store.takeFromGroup(channelId, [id]);
  if (group.members.length === 0) store.removeGroup(channelId);
  else if (group.owner === id) group.owner = group.members[0];
}

export const handlers: ChatHandlers = {
  CreateGroupReq(speaker, { name, pic, members: ids }, chat) {
    if (!hasRoom(chat, speaker.id)) throw new ChatRequestError(CommonOpCode.CommonStatusError);
    const others = invitablePlayers(chat, ids);
    if (others.length < MIN_GROUP_MEMBERS) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    checkGroupRate(speaker);
    const members = [...new Set([speaker.id, ...others])].slice(0, MAX_MEMBERS);
    const group: Group = {
      name: name.slice(0, MAX_NAME_LENGTH),
      pic: pic.slice(0, MAX_NAME_LENGTH),
      status: GroupStatusTypeNomal,
      owner: speaker.id,
      admins: [],
      members,
    };
    const channelId = chat.store.addGroup(speaker.appId, group);
    speaker.joined.add(channelId);
    notifyMembers(chat, channelId, group, members.slice(1), true);
    return { channelData: groupData(channelId, group) };
  },

  QueryGroupMemberReq: (speaker, { channelBase }, chat) => ({
    members: groupOf(speaker, channelBase, chat).group.members,
  }),

  ModifyChannelBaseInfoReq(speaker, { channelBase, fieldName, fieldValue }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat, true);
    if (fieldName !== "name" || !fieldValue.trim())
      throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    group.name = fieldValue.trim().slice(0, MAX_NAME_LENGTH);
    notifyMembers(chat, channelId, group, group.members);
  },

  ModifyGroupMemberReq(speaker, { channelBase, add, userIds }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat, true);
    if (add) {
      const isNew = (id: number) => !group.members.includes(id);
      const added = invitablePlayers(chat, userIds)
        .filter(isNew)
        .slice(0, MAX_MEMBERS - group.members.length);
      chat.store.addToGroup(channelId, added);
      return notifyMembers(chat, channelId, group, added, true);
    }
    const removed = membersAmong(group, userIds).filter((id) => id !== group.owner);
    chat.store.takeFromGroup(channelId, removed);
    notifyMembers(chat, channelId, { ...group, status: GroupStatusTypeDelete }, removed);
  },

  ModifyGroupOwnerReq(speaker, { channelBase, owner }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat);
    if (!group.members.includes(Number(owner))) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    group.owner = Number(owner);
    notifyMembers(chat, channelId, group, group.members);
  },

  ModifyGroupStatusReq(speaker, { channelBase, status }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat);
    if (!(status in GroupStatusType)) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    group.status = status;
    notifyMembers(chat, channelId, group, group.members);
    if (status === GroupStatusTypeDissolve || status === GroupStatusTypeDelete)
      chat.store.removeGroup(channelId);
  },

  ModifyGroupAdminsReq(speaker, { channelBase, admins }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat);
    group.admins = membersAmong(group, admins);
    notifyMembers(chat, channelId, group, group.members);
  },
};
