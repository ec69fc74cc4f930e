import { clock } from "#engine/clock";
import type { ChatFields } from "#scripts/protocol/chat_codec";
import { CommonOpCode, FriApplyStatus } from "#scripts/protocol/chat_codes";
import { isInhabitant } from "#server/game/inhabitants/player_directory";
import { sortCrowdsLast } from "#server/game/shared_address";
import { type ChatHandlers, ChatRequestError } from "./chat_handler";
import type { ChatService } from "./chat_service";
import type { FriendRequest } from "./chat_store";
import { checkFriendRate } from "./limits";
import { profileOf } from "./profiles";

const MAX_FRIENDS = 50;
const MAX_APPLICATIONS = 50;
const MAX_BLOCKED = 50;
const MAX_REASON_LENGTH = 100;

const without = (ids: readonly number[], removed: number) => ids.filter((id) => id !== removed);

const applyInfo = (chat: ChatService, { from, reason, time }: FriendRequest): ChatFields<"FriApply"> => ({
  fromId: from,
  reason,
  applyTime: time,
  userInfo: profileOf(chat, from),
});

function forgetApply({ store }: ChatService, from: number, to: number) {
  if (!store.member(from).asked.includes(to)) return;
  const sender = store.editMember(from);
  const receiver = store.editMember(to);
  sender.asked = without(sender.asked, to);
  receiver.applies = receiver.applies.filter((apply) => apply.from !== from);
}

/** Removes a pending friend request and notifies both players. The sender may send another one. */
function removeFriendRequest(chat: ChatService, from: number, to: number) {
  if (!chat.store.member(from).asked.includes(to)) return;
  forgetApply(chat, from, to);
  chat.speaker(from)?.push("FriendPush", { friendId: to, isRemoved: true });
  chat.speaker(to)?.push("FriendPush", { friendId: from, isRemoved: true });
}

/**
 * Refuses the friend requests for which there is no room: first those from crowded addresses, then the
 * oldest. This way a crowd of guests can't keep a friend out.
 */
function dropFriendRequests(chat: ChatService, id: number) {
  const senders = chat.store.member(id).applies.map(({ from }) => from);
  for (const from of sortCrowdsLast(chat.players, senders).slice(MAX_APPLICATIONS - 1))
    removeFriendRequest(chat, from, id);
}

/** Makes two players friends, and notifies both. */
function befriend(chat: ChatService, one: number, other: number) {
  const { friends } = chat.store.member(one);
  const { friends: others } = chat.store.member(other);
  if (friends.length >= MAX_FRIENDS) throw new ChatRequestError(CommonOpCode.SelfFriendsExceeded);
  if (others.length >= MAX_FRIENDS) throw new ChatRequestError(CommonOpCode.OtherFriendsExceeded);
  forgetApply(chat, one, other);
  forgetApply(chat, other, one);
  if (friends.includes(other)) return;
  chat.store.editMember(one).friends = [...friends, other];
  chat.store.editMember(other).friends = [...others, one];
  for (const [id, friendId] of [
    [one, other],
    [other, one],
  ])
    chat.speaker(id)?.push("FriendPush", { friendId, userInfo: profileOf(chat, friendId) });
}

function unfriend(chat: ChatService, one: number, other: number) {
  if (!chat.store.member(one).friends.includes(other)) return;
  const member = chat.store.editMember(one);
  const friend = chat.store.editMember(other);
  member.friends = without(member.friends, other);
  friend.friends = without(friend.friends, one);
  chat.speaker(other)?.push("FriendPush", { friendId: one, isRemoved: true });
}

export const handlers: ChatHandlers = {
  FriendListReq: ({ member }) => ({ friends: member.friends.map((friendId) => ({ friendId })) }),

  SendFriApplyReq({ id, member, player }, { toId, reason }, chat) {
    const to = Number(toId);
    if (to === id || !chat.find(to)) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
    if (member.friends.includes(to)) return;
    const other = chat.store.member(to);
    if (other.blocked.includes(id)) throw new ChatRequestError(CommonOpCode.OtherHasRejectedApply);
    // Accept immediately if the other player has also sent a request, or is an inhabitant: they accept all
    // requests.
    if (isInhabitant(to) || member.applies.some(({ from }) => from === to)) return befriend(chat, id, to);
    if (member.friends.length >= MAX_FRIENDS) throw new ChatRequestError(CommonOpCode.SelfFriendsExceeded);
    if (other.friends.length >= MAX_FRIENDS) throw new ChatRequestError(CommonOpCode.OtherFriendsExceeded);
    if (other.applies.some(({ from }) => from === id)) return;
    checkFriendRate(player, to);
    if (other.applies.length >= MAX_APPLICATIONS) dropFriendRequests(chat, to);
    const apply = { from: id, reason: reason.slice(0, MAX_REASON_LENGTH), time: clock.now() };
    const receiver = chat.store.editMember(to);
    receiver.applies = [apply, ...receiver.applies];
    chat.store.editMember(id).asked = [...member.asked, to];
    chat.speaker(to)?.push("FriApply", applyInfo(chat, apply));
  },

  FriApplyListReq: ({ member }, _request, chat) => ({
    applies: member.applies.map((apply) => applyInfo(chat, apply)),
    waitingFor: member.asked,
  }),

  DealFriApplyReq({ id, member }, { fromId, status }, chat) {
    const from = Number(fromId);
    // The request may have been dropped to make room while the client still shows it.
    if (status !== FriApplyStatus.Accept) return removeFriendRequest(chat, from, id);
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
    for (const other of blocks.map(Number)) {
      member.blocked = without(member.blocked, other);
      if (!isAdd) continue;
      if (other === id || !chat.find(other)) throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
      if (member.blocked.length >= MAX_BLOCKED) throw new ChatRequestError(CommonOpCode.CommonStatusError);
      member.blocked = [...member.blocked, other];
      unfriend(chat, id, other);
      removeFriendRequest(chat, other, id);
      removeFriendRequest(chat, id, other);
    }
  },
};
