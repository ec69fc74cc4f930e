import type { ChannelBase, ChannelData } from "#scripts/commons/chat/im_models";
import { toLong } from "#scripts/protocol/chat_codec";
import { type ChatReportReason, emChatChannelType, type GroupStatusType } from "#scripts/protocol/chat_codes";
import { ResponseError } from "./im_response";
import { IMSdkMessages, type UserId } from "./im_sdk_messages";

const SMALLEST_GROUP = 3;

export interface Report {
  messageId: UserId;
  userId: UserId;
  userName: string;
  headPic: string;
  /** The type of the channel, or one of the `REPORT_SOURCE_` numbers. */
  source: number;
  channelId: string;
  reasons: ChatReportReason[];
}

/** Everything that the chat server offers, with friends, groups and reports at the end. */
export class IMSdk extends IMSdkMessages {
  /** Every request about friends says again who asks. */
  private get self() {
    return { appId: this.appId, userId: this.userId };
  }

  // Friends

  async reqFriendList() {
    await this.mustBeFriendLogin();
    const { result, friends } = await this.request("FriendListReq", this.self);
    if (result && !result.success) throw result;
    return friends.length > 0 ? this.reqUserList(friends.map(({ friendId }) => friendId)) : [];
  }

  async reqFriendAdd(toId: UserId, reason: string, senderId: UserId = this.userId) {
    await this.mustBeFriendLogin();
    const who = { appId: this.appId, userId: toLong(senderId) };
    await this.request("SendFriApplyReq", { ...who, toId: toLong(toId), reason });
    return true;
  }

  async reqFriendDelete(friendId: UserId) {
    await this.mustBeFriendLogin();
    await this.request("DeleteFriendReq", { ...this.self, friendId: toLong(friendId) });
    return true;
  }

  async friendApplyList() {
    await this.mustBeFriendLogin();
    return this.request("FriApplyListReq", this.self);
  }

  async dealFriApplyReq(fromId: UserId, status: number) {
    await this.mustBeFriendLogin();
    await this.request("DealFriApplyReq", { ...this.self, fromId: toLong(fromId), status });
    return true;
  }

  // Blocked players

  async reqBlockList() {
    await this.mustBeFriendLogin();
    return (await this.request("BlockListReq", this.self)).blocks;
  }

  async reqBlockAction(isAdd: boolean, userId: UserId) {
    await this.mustBeFriendLogin();
    return this.request("BlockActionReq", { ...this.self, isAdd, blocks: [toLong(userId)] });
  }

  async searchUsers(key: string, serverIds: number[] = []) {
    return (await this.request("UserSearchReq", { appId: this.appId, key, serverIds })).users;
  }

  // Groups

  async createGroup(name: string, pic: string, members: UserId[]) {
    await this.mustBeLogin();
    if (members.length < SMALLEST_GROUP) throw ResponseError.sdkGroupMembersCountError;
    const { channelData } = await this.request("CreateGroupReq", { name, pic, members: members.map(toLong) });
    const group = channelData as ChannelData;
    this.chatData?.addGroupChannel(group);
    this.channelData?.joinChannel(emChatChannelType.GroupChat, group.channelBase?.channelId ?? "", group);
    return group;
  }

  async queryGroupMember(channelBase: ChannelBase) {
    await this.mustBeLogin();
    return (await this.request("QueryGroupMemberReq", { channelBase })).members;
  }

  async modifyGroupName(channelBase: ChannelBase, fieldValue: string) {
    await this.mustBeLogin();
    await this.request("ModifyChannelBaseInfoReq", { channelBase, fieldName: "name", fieldValue });
    return true;
  }

  async modifyGroupMember(channelBase: ChannelBase, add: boolean, userIds: UserId[]) {
    await this.mustManage(channelBase, "isOwnerOrAdmins");
    return this.request("ModifyGroupMemberReq", { channelBase, add, userIds: userIds.map(toLong) });
  }

  async modifyGroupOwner(channelBase: ChannelBase, owner: UserId) {
    await this.mustManage(channelBase, "isOwner");
    return this.request("ModifyGroupOwnerReq", { channelBase, owner: toLong(owner) });
  }

  async modifyGroupStatus(channelBase: ChannelBase, status: GroupStatusType) {
    await this.mustManage(channelBase, "isOwner");
    return this.request("ModifyGroupStatusReq", { channelBase, status });
  }

  async modifyGroupAdmins(channelBase: ChannelBase, admins: UserId[]) {
    await this.mustManage(channelBase, "isOwner");
    return this.request("ModifyGroupAdminsReq", { channelBase, admins: admins.map(toLong) });
  }

  isInGroup() {
    return (this.chatData?.groupChannelDataList.size ?? 0) > 0;
  }

  private async mustManage({ channelId = "" }: ChannelBase, role: "isOwner" | "isOwnerOrAdmins") {
    await this.mustBeLogin();
    const group = this.chatData?.groupChannelDataList.get(channelId);
    if (!group || !this.chatData?.[role](group, this.userId)) throw ResponseError.sdkGroupPermissionError;
  }

  // Reports: both answer how many the player may still make

  async reqReport({ messageId, userId, ...report }: Report) {
    const who = { msgId: toLong(messageId), reportedUserId: toLong(userId) };
    return (await this.request("MessageReportReq", { ...who, ...report })).remainTimes;
  }

  async reqReportRemainTimes(userId: UserId) {
    return (await this.request("ReportRemainReq", { userId: toLong(userId) })).remainTimes;
  }
}
