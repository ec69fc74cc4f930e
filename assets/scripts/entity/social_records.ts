import { byte, int, mapOf, mapOfMaps, number, record, string } from "./record";

export class GameLinkageCardItem extends record("GameLinkageCardItem", {
  Count: int,
  Normal: int,
  Star: int,
  /** Code for giving this card away, if one was created. */
  CDK: string,
}) {}

export class GameLinkageCardManager extends record("GameLinkageCardManager", {
  /** By card ID. */
  BagManager: mapOf("GameLinkageCardItem"),
  Records: mapOf("GameLinkageCardRecordItem"),
}) {}

export class GameLinkageCardRecordItem extends record("GameLinkageCardRecordItem", {
  CardId: number,
  RecordType: number,
  TargetPlayerId: number,
  TargetPlayerName: string,
  /** Unix time in milliseconds. */
  RecordTime: number,
  Ver: string,
  TargetServerId: number,
}) {}

export class GameUgcManager extends record("GameUgcManager", {
  editNickCnt: number,
  editGuildNameCnt: number,
  /** Number of messages that the player can still send to the guild chat today. */
  guildRemaining: number,
  /** Number of messages that the player can still send to the world and event chats today. */
  serverRemaining: number,
  lastResetChat: number,
  /**
   * Midnight before the server opened, as a Unix time in milliseconds. Many features count their days from
   * here.
   */
  serverOpenTime: number,
}) {}

export class InviteCardItem extends record("InviteCardItem", {
  RechargeReach: int,
  ChapterReach: int,
  ImageUrl: string,
  ServerId: int,
  Name: string,
  GloopImage: int,
  UsingAvatar: int,
  InviteTime: int,
}) {}

export class InviteCardMgr extends record("InviteCardMgr", {}) {}

export class QuestionnaireInfo extends record("QuestionnaireInfo", {
  Sid: string,
}) {}

export class QuestionnaireManager extends record("QuestionnaireManager", {
  ID: number,
  Questionnaires: mapOfMaps,
}) {}

export class SubscribeObj extends record("SubscribeObj", {
  /** 1 if subscribed. */
  state: number,
  /** Unix time in milliseconds. */
  lastPopup: number,
  todayCount: number,
  lastNotify: number,
}) {}

export class WxGiftItem extends record("WxGiftItem", {
  ID: byte,
  NextGetTs: byte,
}) {}

export class WxGiftMgr extends record("WxGiftMgr", {
  /** By gift ID. */
  WxGiftItems: mapOf("WxGiftItem"),
  AccountId: int,
}) {}
