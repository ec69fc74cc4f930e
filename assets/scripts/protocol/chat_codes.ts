/* Codes and channel IDs that the chat server and its clients share. */

/** Types of channels. The positive ones are the game's own, the others belong to the server. */
export enum emChatChannelType {
  WorldChat = 1,
  AllianceChat = 2,
  InvalidChannelType = 0,
  PrivateChat = -1,
  GroupChat = -2,
  CustomChat = -3,
  CustomDisposableChat = -4,
}

export enum GroupStatusType {
  GroupStatusTypeNomal = 0,
  GroupStatusTypeDissolve = 1,
  GroupStatusTypeDisable = 2,
  GroupStatusTypeDelete = 3,
}

export enum MessageType {
  Invalid = 0,
  Text = 1,
  UserPicture = 2,
  Voice = 3,
  Video = 4,
  Emoji = 5,
  GameDefine = 6,
  System = 7,
  Announce = 8,
  GifAPI = 9,
  Gif = 10,
  GameInvite = 11,
  Vote = 12,
  MergeForward = 13,
}

/** Types of the game's own messages, `gameType`. All except texts contain JSON. */
export enum chatGameType {
  text = 0,
  charge = 1,
  share = 2,
  bbqsos = 3,
}

export enum ChatReportReason {
  Advertisement = 0,
  Insult = 1,
  Pornographic = 2,
  Illegal = 3,
  Politically = 4,
  OtherReasons = 5,
}

/** Answer to a friend request. */
export enum FriApplyStatus {
  Accept = 1,
  Refuse = 2,
}

/** Request number of a push, which responds to no request. */
export const PushMsgReqId = -1;

/** Sender of messages from the game itself. */
export const SYSTEM_USER_ID = 999_999_999_999;

/** Result codes of the chat server. */
export enum CommonOpCode {
  CommonSuccess = 0,
  CommonInvalidOpCode = -1,
  CommonDBErr = -2,
  CommonPermissionDenied = -1001,
  CommonStatusError = -1002,
  CommonInvalidArgs = -1003,

  JoinNew = 1,
  JoinExist = 2,
  AlreadyInSameId = 3,
  AlreadyInSameType = 4,
  MustHaveChannelIdOfThisType = -3,
  MustNotHaveChannelIdOfThisType = -4,
  DuplicateReqByExclusiveGroup = -5,
  DuplicateReqById = -6,
  DuplicateReqByType = -7,
  ChannelTypeInvalid = -8,

  ExistSuccess = 101,
  NoChannelRecord = 102,
  BadChannelType = -101,
  InvalidChannelId = -102,
  ExitChannelFailNotGroupId = -103,

  SendMsgSuccess = 201,
  NotInChannel = -201,
  Mute = -202,
  PrivateChannelFail = -203,
  ContentEmpty = -204,
  ChannelNotExist = -205,
  YiDunDetectSpam = -206,
  ExceedRateLimit = -207,
  BlockedByOther = -208,
  NoChatRemaining = -209,

  LoginSuccess = 301,
  LoginFail_ParamEmpty = -301,
  LoginFail_Auth = -302,
  LoginFail_DBFail = -303,
  LoginFail_LogicFail = -304,
  LoginFail_ParamErr = -305,

  ConfigReqSuccess = 401,
  ConfigReqJsonConvertFail = -401,

  LoadHistoryMsgIdSuccess = 501,
  LoadHistoryMsgIdDBErr = -501,

  LoadHistoryMsgSuccess = 601,
  LoadHistoryMsgDBErr = -601,
  LoadHistoryMsgExtraDBErr = -602,
  LoadHistoryMsgNoRecord = -603,

  LoadUserListSuccess = 701,
  LoadUserListNotFindInDB = -701,
  UpdateUserCD = -702,

  SelfFriendsExceeded = -801,
  OtherFriendsExceeded = -802,
  OtherHasRejectedApply = -803,

  NoReportRemaining = -901,
  ReportRepeat = -902,
}

/** App numbers of the game in the chat: public, test, and the default without settings. */
export const OWN_APP_IDS: readonly number[] = [10_050, 10_049, 666_666];

// Channel IDs. All clients of an app have to build them in the same way, otherwise their players wouldn't
// meet.

/**
 * Returns the ID of a region's world channel. It contains "_serverId_" even if several servers share the
 * region.
 */
export const getWorldChannelId = (appId: number, region: string) => `C${appId}_serverId_${region}`;

/** Returns the chat region of a new server, which its players have to themselves. */
export const getServerRegion = (appId: number, serverId: number) => `C${appId}_serverId_${serverId}`;
/** Returns the chat region that the older servers of a partition share. */
export const getPartitionRegion = (appId: number, partition: number) => `C${appId}_partitionId_${partition}`;

export const getActivityChannelId = (worldId: string) => `${worldId}_activity`;

export const getGuildChannelId = (appId: number, guildId: number | string) => `C${appId}_guildId_${guildId}`;

export const getPrivateChannelId = (appId: number, firstId: number, secondId: number) =>
  `P${appId}_${Math.min(firstId, secondId)}_${Math.max(firstId, secondId)}`;

/**
 * Returns the ID of the other player in a private channel. Doesn't check whether the channel is private: see
 * `findPrivatePartner`.
 */
export const parsePrivatePartner = (channelId: string, self: number) =>
  channelId
    .split("_")
    .slice(1)
    .map(Number)
    .find((id) => id !== self);

/**
 * Returns the ID of the other player in a private channel. Undefined for other channels, including private
 * ones of other players.
 */
export function findPrivatePartner(appId: number, channelId: string, self: number) {
  const other = parsePrivatePartner(channelId, self);
  // Only accept the exact ID: two players have only one channel, even if its ID could be written in other
  // ways.
  return other && channelId === getPrivateChannelId(appId, self, other) ? other : undefined;
}
