import { clock } from "#engine/clock";
import type { ChatFields } from "#scripts/protocol/chat_codec";
import { CommonOpCode, FriApplyStatus } from "#scripts/protocol/chat_codes";
import { isInhabitant } from "#server/game/inhabitants/player_directory";
import { sortCrowdsLast } from "#server/game/shared_address";
import { type ChatHandlers, ChatRequestError } from "./chat_handler";
import type { ChatService } from "./chat_service";
import type { FriendRequest } from "./chat_store";
import { checkFriendRate } from "./limits";
import { createProfile } from "./profiles";

const MAX_FRIENDS = 50;
const MAX_FRIEND_REQUESTS = 50;
const MAX_BLOCKED_PLAYERS = 50;
const MAX_REASON_LENGTH = 100;

const removeId = (ids: readonly number[], removed: number) => ids.filter((id) => id !== removed);

const createApplyInfo = (
  chat: ChatService,
  { from, reason, time }: FriendRequest,
): ChatFields<"FriApply"> => ({
  fromId: from,
  reason,
  applyTime: time,
  userInfo: createProfile(chat, from),
});

function deleteFriendRequest({ store }: ChatService, from: number, to: number) {
  if (!store.getMember(from).asked.includes(to)) return;
  const sender = store.editMember(from);
  const receiver = store.editMember(to);
  sender.asked = removeId(sender.asked, to);
  receiver.applies = receiver.applies.filter((apply) => apply.from !== from);
}

/** Removes a pending friend request and notifies both players. The sender may send another one. */
function removeFriendRequest(chat: ChatService, from: number, to: number) {
  if (!chat.store.getMember(from).asked.includes(to)) return;
  deleteFriendRequest(chat, from, to);
  chat.getClient(from)?.push("FriendPush", { friendId: to, isRemoved: true });
  chat.getClient(to)?.push("FriendPush", { friendId: from, isRemoved: true });
}

/**
 * Makes room for a new friend request. First drops requests from network addresses that many of the senders
 * share, then those of players with little progress, so that a script with many guests can't keep a friend
 * out.
 */
function dropFriendRequests(chat: ChatService, id: number) {
  const senders = chat.store.getMember(id).applies.map(({ from }) => from);
  for (const from of sortCrowdsLast(chat.players, senders).slice(MAX_FRIEND_REQUESTS - 1))
    removeFriendRequest(chat, from, id);
}

/** Makes two players friends, and notifies both. */
function befriend(chat: ChatService, one: number, otherId: number) {
  const { friends } = chat.store.getMember(one);
  const { friends: othersFriends } = chat.store.getMember(otherId);
  if (friends.length >= MAX_FRIENDS) throw new ChatRequestError(CommonOpCode.SelfFriendsExceeded);
  if (othersFriends.length >= MAX_FRIENDS) throw new ChatRequestError(CommonOpCode.OtherFriendsExceeded);
  deleteFriendRequest(chat, one, otherId);
  deleteFriendRequest(chat, otherId, one);
  if (friends.includes(otherId)) return;
  chat.store.editMember(one).friends = [...friends, otherId];
  chat.store.editMember(otherId).friends = [...othersFriends, one];
  for (const [id, friendId] of [
    [one, otherId],
    [otherId, one],
  ])
    chat.getClient(id)?.push("FriendPush", { friendId, userInfo: createProfile(chat, friendId) });
}

function unfriend(chat: ChatService, one: number, other: number) {
  if (!chat.store.getMember(one).friends.includes(other)) return;
  const member = chat.store.editMember(one);
  const friend = chat.store.editMember(other);
  member.friends = removeId(member.friends, other);
  friend.friends = removeId(friend.friends, one);
  chat.getClient(other)?.push("FriendPush", { friendId: one, isRemoved: true });
}

export const handlers: ChatHandlers = {
  FriendListReq: ({ member }) => ({ friends: member.friends.map((friendId) => ({ friendId })) }),

  SendFriApplyReq({ id, member, player }, { toId, reason }, chat) {
    const to = Number(toId);
    if (to === id || !chat.findPerson(to)) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    if (member.friends.includes(to)) return;
    const otherMember = chat.store.getMember(to);
    if (otherMember.blocked.includes(id)) throw new ChatRequestError(CommonOpCode.OtherHasRejectedApply);
    // Accept immediately if the other player has also sent a request, or is an inhabitant, because
    // inhabitants accept all requests.
    if (isInhabitant(to) || member.applies.some(({ from }) => from === to)) return befriend(chat, id, to);
    if (member.friends.length >= MAX_FRIENDS) throw new ChatRequestError(CommonOpCode.SelfFriendsExceeded);
    if (otherMember.friends.length >= MAX_FRIENDS)
      throw new ChatRequestError(CommonOpCode.OtherFriendsExceeded);
    if (otherMember.applies.some(({ from }) => from === id)) return;
    checkFriendRate(player, to);
    if (otherMember.applies.length >= MAX_FRIEND_REQUESTS) dropFriendRequests(chat, to);
    const apply = { from: id, reason: reason.slice(0, MAX_REASON_LENGTH), time: clock.now() };
    const receiver = chat.store.editMember(to);
    receiver.applies = [apply, ...receiver.applies];
    chat.store.editMember(id).asked = [...member.asked, to];
    chat.getClient(to)?.push("FriApply", createApplyInfo(chat, apply));
  },

  FriApplyListReq: ({ member }, _request, chat) => ({
    applies: member.applies.map((apply) => createApplyInfo(chat, apply)),
    waitingFor: member.asked,
  }),

  DealFriApplyReq({ id, member }, { fromId, status }, chat) {
    const from = Number(fromId);
    if (status !== FriApplyStatus.Accept) return removeFriendRequest(chat, from, id);
    // The request may have been dropped to make room while the client still shows it.
    if (!member.applies.some((apply) => apply.from === from))
      throw new ChatRequestError(CommonOpCode.CommonStatusError);
    befriend(chat, id, from);
  },

  DeleteFriendReq({ id }, { friendId }, chat) {
    unfriend(chat, id, Number(friendId));
  },

  BlockListReq: ({ member }) => ({ blocks: member.blocked }),

  BlockActionReq({ id }, { isAdd, blocks }, chat) {
    const member = chat.store.editMember(id);
    for (const otherId of blocks.map(Number)) {
      member.blocked = removeId(member.blocked, otherId);
      if (!isAdd) continue;
      if (otherId === id || !chat.findPerson(otherId))
        throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
      if (member.blocked.length >= MAX_BLOCKED_PLAYERS)
        throw new ChatRequestError(CommonOpCode.CommonStatusError);
      member.blocked = [...member.blocked, otherId];
      unfriend(chat, id, otherId);
      removeFriendRequest(chat, otherId, id);
      removeFriendRequest(chat, id, otherId);
    }
  },
};
