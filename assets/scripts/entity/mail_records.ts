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
  /** The title line. */
  MailDes: string,
  /** Milliseconds. */
  ExpireTime: number,
  /** 0 claimed directly, 171 by an ad, 172 by sharing. */
  Model: number,
  MailRewards: mapOf("GameItem"),
  IsSee: number,
  /** "SystemMail" takes its text from the mail table, by `ConfId`. */
  Source: string,
  ShareId: string,
  /** 1 once the reward was claimed. */
  GetState: number,
  ConfId: number,
  /** Not 0 when there is a body to open. */
  Readable: number,
  Content: string,
  Url: string,
  UrlChannel: string,
}) {}

export class GameMailManager extends record("GameMailManager", {
  counter: int,
  SystemMailState: plainMap,
  /** By mail id. */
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
