/*
 * Messages between the chat server and its clients. The number of a field is its position in the message,
 * from 1, so add new fields at the end.
 */

export const chatSchema = {
  /** Every frame, in both directions. A response has the number of its request, a push has -1. */
  NetMsg: { msgId: "string", msgData: "bytes", reqId: "int64" },
  CommonResult: { success: "bool", opCode: "int32" },

  // Parts of other messages

  CommonChannel: { channelId: "string", channelType: "int32" },
  WantJoinChannel: { channelId: "string", channelType: "int32" },
  GroupExtra: { status: "int32", name: "string", pic: "string", owner: "int64", admins: "int64[]" },
  ChannelData: { channelBase: "CommonChannel", group: "GroupExtra" },
  UserInfo: {
    userId: "int64",
    userName: "string",
    serverId: "int32",
    language: "string",
    level: "int32",
    allianceId: "string",
    allianceName: "string",
    allianceRank: "int32",
    headPic: "string",
    /** MessagePack map with the player's appearance, see `ChatProfile`. */
    userExtra: "bytes",
    /** Unix time in milliseconds. */
    lastOnline: "int64",
    isOnline: "bool",
  },
  ServerUserInfo: { userId: "int64", userTitle: "string" },
  SenderInfo: { userId: "int64", userInfo: "UserInfo", serverUserInfo: "ServerUserInfo" },
  AppInfo: { appName: "string", packageName: "string", buildVersion: "int32", appVersion: "string" },
  DeviceInfo: {
    deviceId: "string",
    deviceName: "string",
    deviceType: "string",
    systemArea: "string",
    systemLang: "string",
    systemVersion: "string",
  },
  MessageInfoCommonPart: {
    channelType: "int32",
    channelId: "string",
    content: "string",
    type: "int32",
    sendLocalTime: "int64",
    senderUserId: "int64",
    gameType: "int32",
    serverId: "string",
    receiverId: "string",
  },
  MessageInfoServerPart: { messageId: "int64", serverTime: "int64" },
  MessageInfo: { commonPart: "MessageInfoCommonPart", serverPart: "MessageInfoServerPart" },
  HistoryMsg: { messageInfo: "MessageInfo", senderInfo: "SenderInfo" },

  // Connection

  WSPingReq: { appId: "int32", userId: "int64", pingTime: "uint64" },
  WSPingRet: {},
  LoginResultPush: { result: "CommonResult", userId: "int64", serverTime: "int64" },
  AnotherLoginPush: { uid: "int64" },
  InitPush: { channelDataList: "ChannelData[]", sendUserMap: "map<int64,SenderInfo>" },
  ConfigReq: { userInfo: "UserInfo", appInfo: "AppInfo", deviceInfo: "DeviceInfo" },
  ConfigRet: { result: "CommonResult", config: "string" },

  // Profiles

  UpdateUserInfoReq: { userInfo: "UserInfo" },
  UpdateUserInfoRet: { result: "CommonResult" },
  UserInfoReq: { userIdList: "int64[]" },
  UserInfoResultData: { result: "CommonResult", userInfo: "UserInfo" },
  UserInfoRet: { resultList: "UserInfoResultData[]" },
  UserSearchReq: { appId: "int32", key: "string", serverIds: "int32[]" },
  UserSearchRet: { result: "CommonResult", users: "UserInfo[]" },

  // Channels

  JoinChannelReq: { joinReqList: "WantJoinChannel[]" },
  ChannelJoinResult: { result: "CommonResult", channelType: "int32", channelId: "string" },
  JoinChannelRet: { joinResultList: "ChannelJoinResult[]" },
  ExitChannelReq: { channelList: "CommonChannel[]" },
  ExitChannelResult: { result: "CommonResult", channelId: "string", channelType: "int32" },
  ExitChannelRet: { channelList: "ExitChannelResult[]" },
  ChannelUpdatePush: { channelData: "ChannelData", JoinNew: "bool" },

  // Messages

  HistoryMsgIdReq: { channelMsgIdMap: "map<string,int64>", needReadMark: "bool" },
  HistoryMsgIdInfo: { channelId: "string", messageIds: "int64[]" },
  HistoryMsgIdRet: { channelMsgList: "HistoryMsgIdInfo[]" },
  HistoryMsgReq: { msgIdList: "int64[]" },
  HistoryMsgRet: { result: "CommonResult", messageList: "HistoryMsg[]" },
  SendMessageReq: { commonPart: "MessageInfoCommonPart" },
  SendMessageRet: { result: "CommonResult", messageId: "int64", serverTime: "int64" },
  NewMessagePush: { messageInfo: "MessageInfo", senderInfo: "SenderInfo" },
  NewMessageListPush: { messageList: "HistoryMsg[]" },
  MutedPush: {},
  DeleteHistoryPush: { userMap: "map<int64,int64>" },

  // Friends and blocked players

  Friend: { friendId: "int64" },
  FriendListReq: { appId: "int32", userId: "int64" },
  FriendListRet: { result: "CommonResult", friends: "Friend[]" },
  /**
   * Sent when a player has become a friend. With `isRemoved`, they aren't a friend any more, or a friend
   * request between the two players was removed.
   */
  FriendPush: { friendId: "int64", userInfo: "UserInfo", isRemoved: "bool" },
  /** A friend request, both when it arrives and in lists. */
  FriApply: { fromId: "int64", reason: "string", applyTime: "int64", userInfo: "UserInfo" },
  SendFriApplyReq: { appId: "int32", userId: "int64", toId: "int64", reason: "string" },
  SendFriApplyRet: { result: "CommonResult" },
  FriApplyListReq: { appId: "int32", userId: "int64" },
  /** `waitingFor`: players who haven't answered the player's own requests yet. */
  FriApplyListRet: { result: "CommonResult", applies: "FriApply[]", waitingFor: "int64[]" },
  DealFriApplyReq: { appId: "int32", userId: "int64", fromId: "int64", status: "int32" },
  DealFriApplyRet: { result: "CommonResult" },
  DeleteFriendReq: { appId: "int32", userId: "int64", friendId: "int64" },
  DeleteFriendRet: { result: "CommonResult" },
  BlockListReq: { appId: "int32", userId: "int64" },
  BlockListRet: { result: "CommonResult", blocks: "int64[]" },
  BlockActionReq: { appId: "int32", userId: "int64", isAdd: "bool", blocks: "int64[]" },
  BlockActionRet: { result: "CommonResult" },

  // Groups

  CreateGroupReq: { name: "string", pic: "string", members: "int64[]" },
  CreateGroupRet: { result: "CommonResult", channelData: "ChannelData" },
  QueryGroupMemberReq: { channelBase: "CommonChannel" },
  QueryGroupMemberRet: { result: "CommonResult", members: "int64[]" },
  ModifyChannelBaseInfoReq: { channelBase: "CommonChannel", fieldName: "string", fieldValue: "string" },
  ModifyChannelBaseInfoRet: { result: "CommonResult" },
  ModifyGroupMemberReq: { channelBase: "CommonChannel", add: "bool", userIds: "int64[]" },
  ModifyGroupMemberRet: { result: "CommonResult" },
  ModifyGroupOwnerReq: { channelBase: "CommonChannel", owner: "int64" },
  ModifyGroupOwnerRet: { result: "CommonResult" },
  ModifyGroupStatusReq: { channelBase: "CommonChannel", status: "int32" },
  ModifyGroupStatusRet: { result: "CommonResult" },
  ModifyGroupAdminsReq: { channelBase: "CommonChannel", admins: "int64[]" },
  ModifyGroupAdminsRet: { result: "CommonResult" },

  // Reports

  MessageReportReq: {
    msgId: "int64",
    reportedUserId: "int64",
    source: "int32",
    channelId: "string",
    userName: "string",
    headPic: "string",
    reasons: "int32[]",
  },
  MessageReportRet: { result: "CommonResult", jobId: "string", remainTimes: "int32" },
  ReportRemainReq: { userId: "int64" },
  ReportRemainRet: { remainTimes: "int32" },
} as const;

/**
 * Maximum size in bytes of requests that may exceed `DEFAULT_MAX_BYTES`. A returning player requests all
 * channels at once.
 */
export const maxChatRequestBytes: Partial<Record<keyof typeof chatSchema, number>> = {
  JoinChannelReq: 20_000,
  HistoryMsgIdReq: 20_000,
  HistoryMsgReq: 50_000,
};

/** Messages of other programs on the same server. This game knows their names, but doesn't read them. */
// biome-ignore format: a compact lookup table
export const foreignMessages = [
  "ChannelConfig", "UserChannelSetting", "UserGroupNicknameReq", "UserGroupNicknameRet", "UserChannelSettingReq",
  "UserChannelSettingRet", "ModifyGroupPermissionsReq", "ModifyGroupPermissionsRet", "SdkInfo", "UserTitleItem",
  "UserTitle", "UserInfoChangePush", "SetChannelReadableStartReq", "SetChannelReadableStartRet",
  "SetChannelReadMarkReq", "SetChannelReadMarkRet", "TopicSearchReq", "TopicSearchRet", "TopicDetailReq",
  "TopicDetailRet", "DeleteMsgReq", "DeleteMsgRet", "DeleteMsgPush", "QueryDeleteMsgReq", "MsgFlagMap",
  "QueryDeleteMsgRet", "ForwardMsgReq", "ForwardMsgRet", "ForwardMsgPush", "ESSearchReq", "ESSearchRet", "EmojiReq",
  "EmojiRet", "EmojiDelta", "EmojiReplyPush", "ChannelEmojiMsgReq", "ChannelEmojiMsgRet", "MsgEmojiRecordReq",
  "MsgEmojiRecordRet", "ExtraVoiceMessageInfo", "ExtraPhotoMessageInfo", "AtUserInfo", "TextWord", "ContentInfo",
  "EndTimeInfo", "TitleInfo", "MessageExtraInfo", "MergeForwardInfo", "InviteMessageInfo", "UserExtraInfo",
  "UserBadge", "SimpleUserInfo", "VoteBase", "CreateVoteReq", "CreateVoteRet", "DeleteVoteReq", "DeleteVoteRet",
  "VoteListReq", "VoteListRet", "VoteDetailReq", "VoteDetailRet", "DoVoteReq", "DoVoteRet", "ChoiceDetailReq",
  "ChoiceDetailRet",
] as const;
