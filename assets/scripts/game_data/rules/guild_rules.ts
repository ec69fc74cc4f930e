import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import type { ConfigData } from "../tables/config_data";
import type { TableRow } from "../tables/table_rows";

export enum GuildPosition {
  President = 1,
  Vice = 2,
  Member = 3,
}

export enum GuildJoinType {
  Free = 1,
  /** A leader says yes or no. */
  Approval = 2,
}

/** What a leader can do with a member or an applicant. */
export enum MemberOption {
  Approve = 1,
  Reject = 2,
  Expel = 3,
  Promote = 4,
  Demote = 5,
  /** Makes another one president. */
  HandOver = 6,
}

/** Which of the texts of a guild changes. */
export enum GuildText {
  Name = "1",
  Notice = "2",
}

/** Rows of `GlobalConfigData`. */
export enum GuildSetting {
  ScienceResetPrice = 10001,
  /** Item and count. */
  Price = 10002,
  /** Seconds before somebody may join again who was sent away, whose guild has closed, who has left. */
  WaitAfterExpulsion = 10004,
  WaitAfterClosing = 10005,
  JoinConditions = 10006,
  WaitAfterLeaving = 10007,
  /** Hours. */
  ApplicationsLast = 10008,
  MostApplications = 10009,
  BossTickets = 10011,
  BossSwitch = 10012,
  ShopSwitch = 10013,
  /** Hours. */
  IconPause = 10014,
  JoiningPause = 10015,
  PresidentAbsence = 10016,
  MostVices = 10017,
  /** Minutes. */
  NoticePause = 10024,
  RenamePrice = 11101,
  LongestNotice = 90003,
  LongestName = 90004,
}

/** Icons that a guild can choose from, from 1 on. */
export const GUILD_ICONS = 6;
/** What boss fights bring, and science costs. */
export const GUILD_COIN = 11022004;
export const BOSS_TICKET = 11022005;

/** What somebody of power 1 does to the boss in a whole fight, measured. */
export const BOSS_DAMAGE = 200;
/** Of the boss's health: what a fight costs him whoever comes, and up to how much more by strength. */
const WOUND = { sure: 0.1, earned: 0.1 };

/**
 * The share of his health that a fight costs the guild's boss. Friends who began together soon lie a million times
 * apart, so it goes by how somebody compares with the strongest member, and by the tenth root of that.
 */
export const bossWound = (damage: number, strongest: number) =>
  damage > 0 ? WOUND.sure + WOUND.earned * Math.min(1, damage / (BOSS_DAMAGE * strongest)) ** 0.1 : 0;

/** "id,text,stage" by "|": what a guild may ask of those who join, and the stage that they must have passed. */
export const joinConditions = (setting: string) =>
  setting.split("|").map((entry) => {
    const [id, text = "", stage] = entry.split(",");
    return { id: Number(id), text, stage: Number(stage) || 0 };
  });

/** The row of a level; beyond the table it stays the last one. */
export function growthAt(table: ConfigData<TableRow<"GuildGrowConfigData">>, level: number) {
  return table.getOne(level) ?? Object.values(table.getAll()).at(-1);
}

/**
 * A president who has been away for so many hours makes room, but only for those who were members all that time.
 * Moments are in seconds.
 */
export const canReplacePresident = (now: number, lastSeen: number, joined: number, hours: number) =>
  now - Math.max(lastSeen, joined) >= hours * TIME_ONE_HOUR_SEC;

/** A bare key would be read as the game's own text. */
export const isBareKey = (text: string) => /^i18n_\d+$/.test(text);
