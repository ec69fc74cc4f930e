import type { ChannelBase, ChannelData } from "#scripts/commons/chat/im_models";
import { MIN_GROUP_MEMBERS } from "#scripts/game_data/rules/chat_rules";
import { type ChatMessage, toLong } from "#scripts/protocol/chat_codec";
import { emChatChannelType, type GroupStatusType } from "#scripts/protocol/chat_codes";
import type { IMChannels } from "./im_channels";
import { IMLog } from "./im_log";
import type { UserId } from "./im_people";
import { ResponseError } from "./im_response";
import type { IMSession } from "./im_session";

/** Channels that players create for each other. */
export class IMGroups {
  constructor(
    private readonly session: IMSession,
    private readonly channels: IMChannels,
  ) {}

  isInGroup() {
    return this.session.chatData.groupChannelDataList.size > 0;
  }

  async createGroup(name: string, pic: string, members: UserId[]) {
    const { session } = this;
    session.mustBeLogin();
    if (members.length < MIN_GROUP_MEMBERS) throw ResponseError.sdkGroupMembersCountError;
    const { channelData } = await session.request("CreateGroupReq", {
      name,
      pic,
      members: members.map(toLong),
    });
    const group = channelData as ChannelData;
    session.chatData.addGroupChannel(group);
    session.channelData.joinChannel(emChatChannelType.GroupChat, group.channelBase?.channelId ?? "", group);
    return group;
  }

  async queryGroupMember(channelBase: ChannelBase) {
    this.session.mustBeLogin();
    return (await this.session.request("QueryGroupMemberReq", { channelBase })).members;
  }

  async modifyGroupName(channelBase: ChannelBase, fieldValue: string) {
    this.session.mustBeLogin();
    await this.session.request("ModifyChannelBaseInfoReq", { channelBase, fieldName: "name", fieldValue });
    return true;
  }

  async modifyGroupMember(channelBase: ChannelBase, add: boolean, userIds: UserId[]) {
    this.requireRole(channelBase, "isOwnerOrAdmins");
    return this.session.request("ModifyGroupMemberReq", { channelBase, add, userIds: userIds.map(toLong) });
  }

  async modifyGroupOwner(channelBase: ChannelBase, owner: UserId) {
    this.requireRole(channelBase, "isOwner");
    return this.session.request("ModifyGroupOwnerReq", { channelBase, owner: toLong(owner) });
  }

  async modifyGroupStatus(channelBase: ChannelBase, status: GroupStatusType) {
    this.requireRole(channelBase, "isOwner");
    return this.session.request("ModifyGroupStatusReq", { channelBase, status });
  }

  async modifyGroupAdmins(channelBase: ChannelBase, admins: UserId[]) {
    this.requireRole(channelBase, "isOwner");
    return this.session.request("ModifyGroupAdminsReq", { channelBase, admins: admins.map(toLong) });
  }

  /**
   * Handles a change in a group: joins its channel if the player was added, and leaves it if the player was
   * removed or the group was closed.
   */
  async ProcessChannelUpdate({ channelData, JoinNew }: ChatMessage<"ChannelUpdatePush">) {
    const { channelBase, group } = channelData ?? {};
    if (!channelBase || !group) return;
    try {
      if (group.status) await this.channels.reqExitChannel(channelBase.channelType, channelBase.channelId);
      else if (JoinNew) {
        await this.channels.reqJoinChannelByData([channelBase]);
        this.session.chatData.addGroupChannel(channelData as ChannelData);
      }
    } catch (error) {
      IMLog.error("joining or leaving the channel of a group failed:", error);
    }
  }

  private requireRole({ channelId = "" }: ChannelBase, role: "isOwner" | "isOwnerOrAdmins") {
    const { chatData, userId } = this.session;
    this.session.mustBeLogin();
    const group = chatData.groupChannelDataList.get(channelId);
    if (!group || !chatData[role](group, userId)) throw ResponseError.sdkGroupPermissionError;
  }
}
