import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { TableRow } from "../tables/table_rows";

type Rule = TableRow<"UnlockSystemData">;

/**
 * The player and the time for which conditions are tested. The methods only look something up when a
 * condition needs it.
 */
export interface UnlockContext {
  readonly record: GamePlayer;
  /** Server time in milliseconds. */
  readonly now: number;
  isMainQuestDone(id: number): boolean;
  getVipLevel(): number;
  /**
   * Returns the level of the player's guild. Undefined without a guild, and until the guild's record has
   * loaded.
   */
  getGuildLevel(): number | undefined;
  getGloopQuality(gloopId: number): string | undefined;
}

/** Tests a condition. `argument` is its first argument in the tables, `further` everything after that. */
type ConditionTest = (context: UnlockContext, argument?: string, further?: string) => boolean;

const toNumber = (text: string | undefined) => Number.parseInt(text ?? "", 10);

/** Creates a condition with one integer argument. Without it, the condition isn't met. */
function createNumberCondition(test: (context: UnlockContext, wanted: number) => boolean): ConditionTest {
  return (context, argument) => {
    const wanted = toNumber(argument);
    return !Number.isNaN(wanted) && test(context, wanted);
  };
}

/** Whether an account is more than this many days old. True without a creation date. */
function isOlderThan({ record, now }: UnlockContext, days: number) {
  const created = record.timeManger.CreateTime;
  return !created || Math.trunc(now / 1000) - (days * TIME_ONE_DAY_MSEC) / 1000 > created;
}

/** Whether the player has signed pacts often enough. "2500,2": 2500 signings on the second page of pacts. */
function hasSignedPacts({ record }: UnlockContext, argument = "") {
  if (!argument) return false;
  const [count, page] = argument.split(",").map((text) => toNumber(text) || 0);
  return (record.ContractMgr.get(page || 1)?.Count ?? 0) >= count;
}

/**
 * Whether the player has enough raised gloops. "3", "SS,SSS:9": three gloops of these qualities with at least
 * 9 stars.
 */
function hasRaisedGloops({ record, getGloopQuality }: UnlockContext, argument = "", further = "") {
  const [qualities, star] = further.split(":");
  if (!argument || !qualities || !star) return false;
  const wantedQualities = qualities.split(",");
  const raised = record.GloopManager.values().filter(
    ({ ID, Star }) => Star >= toNumber(star) && wantedQualities.includes(getGloopQuality(ID) ?? ""),
  );
  return raised.length >= toNumber(argument);
}

const isServerOpenFor = ({ record, now }: UnlockContext, days: number) =>
  now - record.UgcManager.serverOpenTime >= days * TIME_ONE_DAY_MSEC;

/** Conditions by their name in the tables. */
export const unlockConditions = {
  MainTaskId: createNumberCondition((context, id) => context.isMainQuestDone(id)),
  MineDepth: createNumberCondition(({ record }, depth) => record.MineManager.Deep >= depth),
  /** The stage must be passed, not only reached. */
  MainFieldState: createNumberCondition(({ record }, stage) => record.MaxProgress > stage),
  GloopCount: createNumberCondition(
    ({ record }, count) => record.GloopManager.values().filter(({ ID }) => ID).length >= count,
  ),
  GuildGrade: createNumberCondition((context, level) => (context.getGuildLevel() ?? -1) >= level),
  CreateTime: createNumberCondition(isOlderThan),
  VipLevel: createNumberCondition((context, level) => context.getVipLevel() >= level),
  OpenServerDay: createNumberCondition(isServerOpenFor),
  ContractCountAndPos: hasSignedPacts,
  RoleStarSun: hasRaisedGloops,
} satisfies Record<string, ConditionTest>;

/**
 * Whether a condition such as "MainFieldState:220102055" is met. Unknown and empty conditions count as met.
 */
export function isConditionMet(context: UnlockContext, condition: string) {
  const [name, argument, ...further] = condition.split(":");
  const test = (unlockConditions as Record<string, ConditionTest | undefined>)[name];
  return test?.(context, argument, further.join(":")) ?? true;
}

export function areConditionsMet(context: UnlockContext, { UnlockCondition, UnlockCondOperator }: Rule) {
  const conditions = (UnlockCondition ?? "").split(";");
  const isMet = (condition: string) => isConditionMet(context, condition);
  return UnlockCondOperator === "or" ? conditions.some(isMet) : conditions.every(isMet);
}

/**
 * Whether the player's server has been open long enough. Servers with a number below `firstGated` always
 * pass.
 */
export function isServerOldEnough(context: UnlockContext, { UnlockServerOpen }: Rule, firstGated: number) {
  return context.record.ServerId < firstGated || isServerOpenFor(context, toNumber(UnlockServerOpen || "0"));
}

/** Row of `GlobalConfigData`: players who have paid this much can chat immediately. */
export const CHAT_PAYMENT_ROW = 12064;

/**
 * Row of `GlobalConfigData` with the first server on which some features stay locked until the server is old
 * enough.
 */
export const FIRST_GATED_SERVER_ROW = 22;
