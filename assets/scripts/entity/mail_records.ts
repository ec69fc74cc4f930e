import { int, mapOf, number, plainMap, record, string } from "./record";

export class GameGlobalMail extends record("GameGlobalMail", {
  MailID: number,
  Title: string,
  MailDes: string,
  StartTime: number,
  EndTime: number,
  MailCondition: string,
  MailRewards: string,
  Source: string,
  Readable: number,
  Url: string,
  UrlChannel: string,
}) {}

export class GameGlobalMailManager extends record("GameGlobalMailManager", {
  Counter: int,
  MailTime: int,
  Mails: mapOf("GameGlobalMail"),
}) {}

export class GameMail extends record("GameMail", {
  MailID: number,
  /** Title. */
  MailDes: string,
  /** Unix time in milliseconds. */
  ExpireTime: number,
  /** How to claim the rewards: 0 directly, 171 with an ad, 172 by sharing. */
  Model: number,
  MailRewards: mapOf("GameItem"),
  IsSee: number,
  /** For "SystemMail", the text is in the mail table, by `ConfId`. */
  Source: string,
  ShareId: string,
  /** 1 once the reward is claimed. */
  GetState: number,
  ConfId: number,
  /** Not 0 if there is a body to open. */
  Readable: number,
  Content: string,
  Url: string,
  UrlChannel: string,
}) {}

export class GameMailManager extends record("GameMailManager", {
  counter: int,
  SystemMailState: plainMap,
  /** By mail ID. */
  Mails: mapOf("GameMail"),
  GlobalMailRecTime: number,
  GlobalMailRecIds: plainMap,
  OfflineMailMgr: plainMap,
}) {}

export class OfflineMail extends record("OfflineMail", {
  PlayerId: int,
  MailId: int,
  Data: number,
  Args: number,
}) {}
