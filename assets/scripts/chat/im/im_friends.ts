import { toLong } from "#scripts/protocol/chat_codec";
import type { IMPeople, UserId } from "./im_people";
import type { IMSession } from "./im_session";

/** Friends, friend requests and blocked players, as stored on the server. */
export class IMFriends {
  constructor(
    private readonly session: IMSession,
    private readonly people: IMPeople,
  ) {}

  /** Whether the player can use the friends lists, which need the same login as messages. */
  isFriendLogin() {
    return this.session.isLogin();
  }

  async reqFriendList() {
    const { result, friends } = await this.session.request("FriendListReq", this.getRequestFields());
    if (result && !result.success) throw result;
    return friends.length > 0 ? this.people.reqUserList(friends.map(({ friendId }) => friendId)) : [];
  }

  async reqFriendAdd(toId: UserId, reason: string, senderId: UserId = this.session.userId) {
    const who = { ...this.getRequestFields(), userId: toLong(senderId) };
    await this.session.request("SendFriApplyReq", { ...who, toId: toLong(toId), reason });
    return true;
  }

  async reqFriendDelete(friendId: UserId) {
    await this.session.request("DeleteFriendReq", { ...this.getRequestFields(), friendId: toLong(friendId) });
    return true;
  }

  async friendApplyList() {
    return this.session.request("FriApplyListReq", this.getRequestFields());
  }

  async dealFriApplyReq(fromId: UserId, status: number) {
    await this.session.request("DealFriApplyReq", {
      ...this.getRequestFields(),
      fromId: toLong(fromId),
      status,
    });
    return true;
  }

  async reqBlockList() {
    return (await this.session.request("BlockListReq", this.getRequestFields())).blocks;
  }

  async reqBlockAction(isAdd: boolean, userId: UserId) {
    return this.session.request("BlockActionReq", {
      ...this.getRequestFields(),
      isAdd,
      blocks: [toLong(userId)],
    });
  }

  /**
   * Returns the fields that identify the player in all requests of this class. Throws an error if the chat
   * isn't logged in.
   */
  private getRequestFields() {
    this.session.mustBeLogin();
    return { appId: this.session.appId, userId: this.session.userId };
  }
}
