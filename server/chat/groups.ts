import type { ChatDraft, Long } from "#scripts/protocol/chat_codec";
import { CommonOpCode, emChatChannelType, GroupStatusType } from "#scripts/protocol/chat_codes";
import type { Group } from "./chat_book";
import { type ChatHandlers, ChatRefusal } from "./chat_handler";
import type { ChatService } from "./chat_service";
import { checkGroupPace } from "./limits";
import type { Speaker } from "./speaker";

const { GroupStatusTypeNomal, GroupStatusTypeDissolve, GroupStatusTypeDelete } = GroupStatusType;

/** Minimum number of other players in a new group. */
const FEWEST = 3;
/** Maximum number of members. */
const MOST = 50;
/** Maximum number of groups per player, including their own ones. */
export const MOST_GROUPS = 10;
const LONGEST_NAME = 30;

export const groupData = (
  channelId: string,
  { members, ...group }: Readonly<Group>,
): ChatDraft<"ChannelData"> => ({
  channelBase: { channelId, channelType: emChatChannelType.GroupChat },
  group,
});

function tell(
  chat: ChatService,
  channelId: string,
  group: Readonly<Group>,
  listeners: readonly number[],
  JoinNew = false,
) {
  for (const id of listeners)
    chat.speaker(id)?.push("ChannelUpdatePush", { channelData: groupData(channelId, group), JoinNew });
}

const hasRoom = ({ book }: ChatService, id: number) => book.member(id).groups.length < MOST_GROUPS;

/** Returns the players among the first `MOST` IDs who can still join a group, without duplicates. */
const free = (chat: ChatService, ids: readonly Long[]) =>
  [...new Set(ids.map(Number))].slice(0, MOST).filter((id) => chat.players.faceOf(id) && hasRoom(chat, id));

/** Returns the members among these IDs, without duplicates. */
const among = ({ members }: Readonly<Group>, ids: readonly Long[]) =>
  [...new Set(ids.map(Number))].filter((id) => members.includes(id));

type Base = ChatDraft<"CommonChannel"> | null;

function groupOf(speaker: Speaker, base: Base, { book }: ChatService) {
  const channelId = base?.channelId ?? "";
  const group = book.group(channelId);
  if (!group?.members.includes(speaker.id)) throw new ChatRefusal(CommonOpCode.NoChannelRecord);
  return { channelId, group };
}

function managedGroup(speaker: Speaker, base: Base, chat: ChatService, byAdmins = false) {
  const { channelId, group } = groupOf(speaker, base, chat);
  const { owner, admins } = group;
  if (owner !== speaker.id && !(byAdmins && admins.includes(speaker.id)))
    throw new ChatRefusal(CommonOpCode.CommonPermissionDenied);
  checkGroupPace(speaker);
  return { channelId, group: chat.book.openGroup(channelId) };
}

/** If the owner leaves, the group goes to the member who has been in it for longest. */
export function leaveGroup({ id }: Speaker, channelId: string, { book }: ChatService) {
  if (!book.group(channelId)?.members.includes(id)) return;
  const group = book.openGroup(channelId);
  book.takeFromGroup(channelId, [id]);
  if (group.members.length === 0) book.removeGroup(channelId);
  else if (group.owner === id) group.owner = group.members[0];
}

export const handlers: ChatHandlers = {
  CreateGroupReq(speaker, { name, pic, members: ids }, chat) {
    if (!hasRoom(chat, speaker.id)) throw new ChatRefusal(CommonOpCode.CommonStatusError);
    const others = free(chat, ids);
    if (others.length < FEWEST) throw new ChatRefusal(CommonOpCode.CommonInvalidArgs);
    checkGroupPace(speaker);
    const members = [...new Set([speaker.id, ...others])].slice(0, MOST);
    const group: Group = {
      ...{ name: name.slice(0, LONGEST_NAME), pic: pic.slice(0, LONGEST_NAME), status: GroupStatusTypeNomal },
      ...{ owner: speaker.id, admins: [], members },
    };
    const channelId = chat.book.addGroup(speaker.appId, group);
    speaker.joined.add(channelId);
    tell(chat, channelId, group, members.slice(1), true);
    return { channelData: groupData(channelId, group) };
  },

  QueryGroupMemberReq: (speaker, { channelBase }, chat) => ({
    members: groupOf(speaker, channelBase, chat).group.members,
  }),

  ModifyChannelBaseInfoReq(speaker, { channelBase, fieldName, fieldValue }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat, true);
    if (fieldName !== "name" || !fieldValue.trim()) throw new ChatRefusal(CommonOpCode.CommonInvalidArgs);
    group.name = fieldValue.trim().slice(0, LONGEST_NAME);
    tell(chat, channelId, group, group.members);
  },

  ModifyGroupMemberReq(speaker, { channelBase, add, userIds }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat, true);
    if (add) {
      const isNew = (id: number) => !group.members.includes(id);
      const added = free(chat, userIds)
        .filter(isNew)
        .slice(0, MOST - group.members.length);
      chat.book.addToGroup(channelId, added);
      return tell(chat, channelId, group, added, true);
    }
    const removed = among(group, userIds).filter((id) => id !== group.owner);
    chat.book.takeFromGroup(channelId, removed);
    tell(chat, channelId, { ...group, status: GroupStatusTypeDelete }, removed);
  },

  ModifyGroupOwnerReq(speaker, { channelBase, owner }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat);
    if (!group.members.includes(Number(owner))) throw new ChatRefusal(CommonOpCode.CommonInvalidArgs);
    group.owner = Number(owner);
    tell(chat, channelId, group, group.members);
  },

  ModifyGroupStatusReq(speaker, { channelBase, status }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat);
    if (!(status in GroupStatusType)) throw new ChatRefusal(CommonOpCode.CommonInvalidArgs);
    group.status = status;
    tell(chat, channelId, group, group.members);
    if (status === GroupStatusTypeDissolve || status === GroupStatusTypeDelete)
      chat.book.removeGroup(channelId);
  },

  ModifyGroupAdminsReq(speaker, { channelBase, admins }, chat) {
    const { channelId, group } = managedGroup(speaker, channelBase, chat);
    group.admins = among(group, admins);
    tell(chat, channelId, group, group.members);
  },
};
