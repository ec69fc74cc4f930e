/* Numbers that the chat server and its clients share. */

/** Kinds of channels. The positive ones are the game's own, the others the server's. */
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

/** The game's own kinds of messages, `gameType`. All but texts hold JSON. */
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

/** The answer to a request for friendship. */
export enum FriApplyStatus {
  Accept = 1,
  Refuse = 2,
}

/** The number of a frame that answers no request. */
export const PushMsgReqId = -1;

/** Speaks for the game itself. */
export const SYSTEM_USER = 999_999_999_999;

/** How the server says that it went. */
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

/** The game's own numbers as an app of the chat: in public, in trials, and where no settings name one. */
export const OWN_APPS: readonly number[] = [10_050, 10_049, 666_666];

// Ids of channels: all clients of an app form them alike, or they would not meet.

export const worldChannelId = (appId: number, region: string) => `C${appId}_serverId_${region}`;

/** Where players of a server meet: among themselves at first, later with their region. */
export const serverRegion = (appId: number, serverId: number) => `C${appId}_serverId_${serverId}`;
export const partitionRegion = (appId: number, partition: number) => `C${appId}_partitionId_${partition}`;

export const activityChannelId = (worldId: string) => `${worldId}_activity`;

export const guildChannelId = (appId: number, guildId: number | string) => `C${appId}_guildId_${guildId}`;

export const privateChannelId = (appId: number, one: number, other: number) =>
  `P${appId}_${Math.min(one, other)}_${Math.max(one, other)}`;

/** The other one of the two who have this private channel. */
export const partnerIn = (channelId: string, self: number) =>
  channelId
    .split("_")
    .slice(1)
    .map(Number)
    .find((id) => id !== self);

/** Whom the player talks to in a private channel; nothing for any other one, and for a talk of others. */
export function otherInPrivate(appId: number, channelId: string, self: number) {
  const other = partnerIn(channelId, self);
  // Two people have one talk, however its name could be spelled.
  return other && channelId === privateChannelId(appId, self, other) ? other : undefined;
}
