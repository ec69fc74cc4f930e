import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import type { ConfigData } from "../tables/config_data";
import type { TableRow } from "../tables/table_rows";

/** `OnlineState` of a member who is online. */
export const ONLINE_STATE = 2;

export enum GuildPosition {
  President = 1,
  Vice = 2,
  Member = 3,
}

export enum GuildJoinType {
  Free = 1,
  /** A leader decides. */
  Approval = 2,
}

/** What a leader can do with a member or an applicant. */
export enum MemberOption {
  Approve = 1,
  Reject = 2,
  Expel = 3,
  Promote = 4,
  Demote = 5,
  /** Makes another member president. */
  HandOver = 6,
}

/** Which text of a guild is changed. */
export enum GuildText {
  Name = "1",
  Notice = "2",
}

/** Rows of `GlobalConfigData`. */
export enum GuildSetting {
  ScienceResetPrice = 10001,
  /** Cost of founding a guild, as item ID and count. */
  FoundingPrice = 10002,
  /** Seconds until an expelled player can join a guild again. */
  ExpulsionWaitSeconds = 10004,
  /** Seconds until members of a closed guild can join another one. */
  ClosingWaitSeconds = 10005,
  JoinConditions = 10006,
  /** Seconds until a player who has left a guild can join another one. */
  LeavingWaitSeconds = 10007,
  /** Hours until an application expires. */
  ApplicationHours = 10008,
  MaxApplications = 10009,
  BossTickets = 10011,
  BossEnabled = 10012,
  ShopEnabled = 10013,
  /** Hours between two changes to the icon. */
  IconPauseHours = 10014,
  /** Hours between two changes to how players can join. */
  JoinTypePauseHours = 10015,
  /** Hours of absence after which a president can be replaced. */
  PresidentAbsenceHours = 10016,
  MaxVicePresidents = 10017,
  /** Minutes between two changes to the notice. */
  NoticePauseMinutes = 10024,
  RenamePrice = 11101,
  MaxNoticeLength = 90003,
  MaxNameLength = 90004,
}

/** Number of icons that a guild can choose from, starting at 1. */
export const GUILD_ICON_COUNT = 6;
/** ID of the guild coins, which members earn in boss fights and spend on Guild Tech. */
export const GUILD_COIN_ID = 11022004;
export const BOSS_TICKET_ID = 11022005;

/** Measured damage of a player with power 1 to the boss in a whole fight. */
export const BOSS_DAMAGE_PER_POWER = 200;
/**
 * Shares of the boss's health: `base` for every fight, plus up to `maxBonus` for strength. So two members who
 * use all their attempts beat the boss in a day, one alone doesn't.
 */
const DAMAGE_SHARES = { base: 0.1, maxBonus: 0.1 };

/**
 * Returns the share of the guild boss's health that a fight costs. The strength of members soon differs by a
 * factor of a million, so this uses the tenth root of the ratio to the strongest one.
 */
export const getBossDamageShare = (damage: number, strongest: number) =>
  damage > 0
    ? DAMAGE_SHARES.base +
      DAMAGE_SHARES.maxBonus * Math.min(1, damage / (BOSS_DAMAGE_PER_POWER * strongest)) ** 0.1
    : 0;

/**
 * Parses "id,text,stage" separated by "|": conditions that a guild can set for joining, with the stage that
 * applicants must have passed.
 */
export const parseJoinConditions = (setting: string) =>
  setting.split("|").map((entry) => {
    const [id, text = "", stage] = entry.split(",");
    return { id: Number(id), text, stage: Number(stage) || 0 };
  });

/** Returns the row of a guild level. The last row applies to all higher levels. */
export function getGrowthRow(table: ConfigData<TableRow<"GuildGrowConfigData">>, level: number) {
  return table.getOne(level) ?? Object.values(table.getAll()).at(-1);
}

/**
 * Whether a member can replace a president who has been away for this many hours. The member must have been
 * in the guild during all that time. Times are in seconds.
 */
export const canReplacePresident = (now: number, lastSeen: number, joined: number, hours: number) =>
  now - Math.max(lastSeen, joined) >= hours * TIME_ONE_HOUR_SEC;

/** Whether a text is a bare key, which would be displayed as one of the game's own texts. */
export const isTextKey = (text: string) => /^i18n_\d+$/.test(text);
