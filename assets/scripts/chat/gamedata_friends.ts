import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import type { ChatUser } from "#scripts/commons/chat/chat_user";
import type { UserInfo } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { ChatMessage } from "#scripts/protocol/chat_codec";
import { FriApplyStatus } from "#scripts/protocol/chat_codes";
import { readProfile } from "#scripts/protocol/chat_profile";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import type { UserId } from "./im/im_people";

/** A player who has sent a friend request. */
export interface FriendApply extends ChatUser {
  reason: string;
  /** Time of the request, in milliseconds. */
  applyTime: number;
}

/** Players count as online for this many milliseconds after their last activity. */
const ONLINE_MS = 60_000;
/** Seconds between two reloads of the lists of friends and conversations, which show who is online. */
export const UPDATE_SECONDS = 30;

const joinIds = (users: readonly ChatUser[]) => users.map(({ playerId }) => playerId).join();

/** Friends, friend requests and blocked players, which the chat server stores. */
export class FriendsMgrClass {
  friendsList: ChatUser[] = [];
  applyList: FriendApply[] = [];
  /** Blocked players. */
  blackList: ChatUser[] = [];
  private blockedIds = new Set<number>();
  /** IDs of players who haven't answered the player's friend request yet. */
  private waitingIds = new Set<number>();
  /** Number of times that a friend was added or removed. */
  private friendListVersion = 0;

  // Relations to other players

  isMyFriend(playerId: number) {
    return this.friendsList.some((friend) => friend.playerId === playerId);
  }

  isWaiting(playerId: number) {
    return this.waitingIds.has(playerId);
  }

  isInBlack(playerId: number) {
    return this.blockedIds.has(playerId);
  }

  isOnline(lastOnline: number) {
    return ServerTime.getServerTimeMS() - lastOnline < ONLINE_MS;
  }

  // Actions, which reject with the chat's own error

  async addFriend(playerId: number, reason = "") {
    await bus.ChatMgr.reqFriendAdd(playerId, reason);
    // Don't wait for an answer if the server has already reported both as friends, for example because the
    // other player had sent a request, too.
    if (!this.isMyFriend(playerId)) this.waitingIds.add(playerId);
    Notifier.trigger(GameEventType.FRIENDS_LIST_SYNC);
  }

  async deleteFriend(playerId: number) {
    await bus.ChatMgr.reqFriendDelete(playerId);
    this.removeFromLists(playerId);
  }

  async answerApply(playerId: number, accept: boolean) {
    const status = accept ? FriApplyStatus.Accept : FriApplyStatus.Refuse;
    try {
      await bus.ChatMgr.dealFriApplyReq(playerId, status);
    } catch (error) {
      // Reload the requests, because this one may not exist any more.
      this.loadApplies().catch(() => {});
      throw error;
    }
    this.setApplies(this.applyList.filter((apply) => apply.playerId !== playerId));
    if (accept) await this.loadFriends();
  }

  async addToBlackList(playerId: number) {
    await bus.ChatMgr.reqBlockAction(true, playerId);
    this.removeFromLists(playerId);
    await this.loadBlackList();
  }

  async removeFromBlackList(playerId: number) {
    await bus.ChatMgr.reqBlockAction(false, playerId);
    await this.loadBlackList();
  }

  /** Searches for players by name, or by ID as a string. */
  async searchUser(text: string) {
    return (await bus.ChatMgr.searchUsers(text)).map((user) => this.transformUser(user));
  }

  // Events of the chat

  onChatLogin() {
    for (const load of [this.loadFriends, this.loadApplies, this.loadBlackList])
      load.call(this).catch((error) => Log.d("FriendsMgr", "loading a list failed:", error));
  }

  onNewFriend({ friendId, userInfo, isRemoved }: ChatMessage<"FriendPush">) {
    const playerId = Number(friendId);
    if (isRemoved || !userInfo) return this.removeFromLists(playerId);
    this.friendListVersion++;
    const others = this.friendsList.filter((friend) => friend.playerId !== playerId);
    this.waitingIds.delete(playerId);
    this.setApplies(this.applyList.filter((apply) => apply.playerId !== playerId));
    this.setFriends([...others, this.transformUser(userInfo)]);
  }

  onFriendApply(apply: ChatMessage<"FriApply">) {
    const others = this.applyList.filter(({ playerId }) => playerId !== Number(apply.fromId));
    this.setApplies([this.parseApply(apply), ...others]);
  }

  UnInit() {
    this.waitingIds.clear();
    this.blockedIds.clear();
    this.blackList = [];
    this.setApplies([]);
    this.setFriends([]);
  }

  // Profiles

  transformUser(user: UserInfo): ChatUser {
    const profile = this.getChatUserInfoFromExtra(user.userExtra);
    const { userId, userName, headPic, serverId, isOnline } = user;
    const defaults = { userPic: headPic, guildName: "", userHeadFrame: 0, title: 0, bubble: 0, fp: 0 };
    return {
      ...(profile ?? defaults),
      playerId: Number(userId),
      userName: profile?.userName || userName,
      usingAvatar: profile?.userHeadFrame ?? 0,
      serverId,
      lastOnline: Number(user.lastOnline),
      isOnline,
    };
  }

  /**
   * Profile of a player that the chat already knows, for example from a message. Undefined for all others.
   */
  getChatUserInfoFromId(userId: UserId) {
    return this.getChatUserInfoFromExtra(bus.ChatMgr.getSenderInfoFromCache(userId)?.userInfo?.userExtra);
  }

  getChatUserInfoFromExtra(userExtra?: Uint8Array) {
    return readProfile(userExtra);
  }

  private parseApply(apply: ChatMessage<"FriApply">): FriendApply {
    const { fromId, reason, applyTime, userInfo } = apply;
    const user = this.transformUser(userInfo ?? ({ userId: fromId, userName: "" } as UserInfo));
    return { ...user, reason, applyTime: Number(applyTime) };
  }

  // Loading the lists

  /**
   * Loads the friends, unless they are already loading. Loading starts over whenever a friend is added, so
   * parallel calls would multiply the requests while the player accepts several friends.
   */
  async loadFriends() {
    await runExclusively(this, () => this.loadLatestFriends());
  }

  private async loadLatestFriends(): Promise<void> {
    const { friendListVersion } = this;
    const friends = await bus.ChatMgr.reqFriendList();
    // Start over if a friend was added or removed while the profiles were loading.
    if (friendListVersion !== this.friendListVersion) return this.loadLatestFriends();
    this.setFriends(friends.map((user) => this.transformUser(user)));
  }

  async loadApplies() {
    const { applies, waitingFor } = await bus.ChatMgr.friendApplyList();
    this.waitingIds = new Set(waitingFor.map(Number));
    this.setApplies(applies.map((apply) => this.parseApply(apply)));
  }

  async loadBlackList() {
    const ids = await bus.ChatMgr.reqBlockList();
    this.blockedIds = new Set(ids.map(Number));
    const users = ids.length > 0 ? await bus.ChatMgr.reqUserList(ids) : [];
    const before = this.blackList;
    this.blackList = users.map((user) => this.transformUser(user));
    // Only report changes, because every login to the chat loads this list, and open conversations must keep
    // their position.
    if (joinIds(before) !== joinIds(this.blackList)) Notifier.trigger(GameEventType.BLACK_LIST_SYNC);
  }

  private removeFromLists(playerId: number) {
    this.friendListVersion++;
    this.waitingIds.delete(playerId);
    this.setApplies(this.applyList.filter((apply) => apply.playerId !== playerId));
    this.setFriends(this.friendsList.filter((friend) => friend.playerId !== playerId));
  }

  private setFriends(friends: ChatUser[]) {
    this.friendsList = friends;
    Notifier.trigger(GameEventType.FRIENDS_LIST_SYNC);
  }

  private setApplies(applies: FriendApply[]) {
    this.applyList = applies;
    Notifier.trigger(GameEventType.FRIENDS_APPLY_SYNC);
  }
}

export const FriendsMgr = new FriendsMgrClass();

bus.setModule("FriendsMgr", FriendsMgr);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    FriendsMgr: FriendsMgrClass;
  }
}
