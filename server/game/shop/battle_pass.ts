import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { findPassTheme, PASS_SEASON_SECONDS } from "#scripts/game_data/rules/pass_themes";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { countItem, give } from "../bag";
import { applyChoice } from "../boxes";
import { getDayEnd, getNextWeeklyReset, getNowInSeconds, parseDateSeconds } from "../days";
import { resetPurchaseCounts } from "../events/event_products";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { type Quest, restartQuestPool } from "../quest_progress";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { mailUnclaimedRewards } from "../unclaimed_rewards";
import type { PurchaseEffect } from "./purchase_effects";

/** The rewards and products of a season. Themes return after some time. */
type Theme = TableRow<"BattlePassBaseConfigData">;

const { DayTask, WeekTask } = AppConst.BPTaskPoolID;
const SEASON_MS = 1000 * PASS_SEASON_SECONDS;
/** Level at which a season starts, so that players can claim a reward on its first day. */
const FIRST_LEVEL = 1;
/** Number of levels that a player gains with the first pass of a season. */
const FIRST_PASS_LEVELS = 10;

const themes = Object.values(tables.BattlePassBaseConfigData.getAll()).sort((a, b) => a.ID - b.ID);

const rewardRows = Object.values(tables.BattlePassRewardConfigData.getAll());

/** Returns the current theme if it began after the player's season. */
function findNextTheme({ BattlePassMgr }: GamePlayer) {
  const newest = findPassTheme(themes, parseDateSeconds, getNowInSeconds());
  return newest && 1000 * newest.start > BattlePassMgr.StartTime ? newest.row : undefined;
}

const getTheme = ({ BattlePassMgr }: GamePlayer) =>
  tables.BattlePassBaseConfigData.getOne(BattlePassMgr.BattlePassId);

/** Returns the player's level in the current season, and the experience in it. */
const getProgress = ({ BattlePassMgr }: GamePlayer, { lockItem }: Theme) => BattlePassMgr.Exps.get(lockItem);

export function settle(player: Player) {
  const { record } = player;
  const pass = record.BattlePassMgr;
  if (clock.now() >= pass.EndTime) {
    const next = findNextTheme(record);
    if (next) beginSeason(player, next);
    // Extend the season until there is a new theme.
    else while (pass.EndTime <= clock.now()) pass.EndTime += SEASON_MS;
  }
  countExperience(record);
}

export function onNewDay({ record }: Player) {
  restartQuestPool(record, DayTask);
  record.timeManger.battlePassDayTaskTime = getDayEnd() / 1000;
}

export function onNewWeek({ record }: Player) {
  restartQuestPool(record, WeekTask);
  record.timeManger.battlePassWeekTaskTime = getNextWeeklyReset() / 1000;
}

function beginSeason(player: Player, theme: Theme) {
  const { ID, lockItem, advanceItem, SeniorItem } = theme;
  const { record } = player;
  mailUnclaimedRewards(player, getUnclaimedRewards(record));
  // Remove the passes of this theme: themes return, but a pass is for a single season.
  for (const pass of [advanceItem, SeniorItem]) record.BagManager.remove(pass);
  resetPurchaseCounts(record, getPassProductIds(theme), getNowInSeconds());
  const pass = record.BattlePassMgr;
  pass.BattlePassId = ID;
  pass.StartTime = getDayEnd() - TIME_ONE_DAY_MSEC;
  pass.EndTime = pass.StartTime + SEASON_MS;
  pass.extraCount = 0;
  for (const map of [pass.BattlePassItems, pass.Exps]) map.clear();
  pass.Exps.getOrCreate(lockItem, { ID: lockItem, Level: FIRST_LEVEL });
}

/**
 * Converts new experience, which comes as an item. The tables of quests name the item of one season, but it
 * counts in all others, too.
 */
function countExperience(record: GamePlayer) {
  for (const { lockItem } of themes) {
    if (!record.BagManager.get(lockItem)) continue;
    addExperience(record, countItem(record, lockItem));
    record.BagManager.remove(lockItem);
  }
}

function addExperience(record: GamePlayer, experience: number) {
  const theme = getTheme(record);
  const progress = theme && getProgress(record, theme);
  if (!progress) return;
  progress.Count += experience;
  while (progress.Level < theme.levellimit && progress.Count >= theme.Exp) {
    progress.Count -= theme.Exp;
    progress.Level += 1;
  }
}

// Passes

const hasAdvancedPass = (record: GamePlayer, { advanceItem }: Theme) => countItem(record, advanceItem) > 0;
const hasSeniorPass = (record: GamePlayer, { SeniorItem }: Theme) => countItem(record, SeniorItem) > 0;

const hasPass = (record: GamePlayer) => {
  const theme = getTheme(record);
  return theme !== undefined && (hasAdvancedPass(record, theme) || hasSeniorPass(record, theme));
};

/**
 * Whether the player's passes allow them to claim a quest. Only the battle pass's own weekly quests require a
 * pass.
 */
export const canClaimQuest = (record: GamePlayer, { poolId }: Quest) =>
  poolId !== WeekTask || hasPass(record);

const getPassProductIds = ({ productID, SeniorproductID }: Theme) => [productID, SeniorproductID];

/**
 * Returns the product ID of the same pass in the current season, because the season may change during a
 * payment. Other products keep their ID.
 */
export function getCurrentPassId(record: GamePlayer, productId: string) {
  const paid = productId && themes.find((theme) => getPassProductIds(theme).includes(productId));
  const theme = getTheme(record);
  return paid && theme ? getPassProductIds(theme)[getPassProductIds(paid).indexOf(productId)] : productId;
}

/**
 * Raises the level with the first pass of a season. A second pass doesn't raise it again. Runs before the
 * player gets the pass.
 */
export const raiseByPass: PurchaseEffect = ({ record }, { productId }) => {
  const theme = getTheme(record);
  if (!theme || !getPassProductIds(theme).includes(productId)) return;
  if (!hasPass(record)) addExperience(record, FIRST_PASS_LEVELS * theme.Exp);
};

// Rewards

/** Reward tracks by the numbers that clients use for them. */
const trackByType: Record<number, Track | undefined> = {
  1: { flag: "Normal", reward: "normalReward", isOpen: () => true },
  2: { flag: "Advanced", reward: "advancedReward", isOpen: hasAdvancedPass },
  3: { flag: "Superior", reward: "SeniorReward", isOpen: hasSeniorPass },
};

interface Track {
  flag: "Normal" | "Advanced" | "Superior";
  reward: "normalReward" | "advancedReward" | "SeniorReward";
  isOpen(record: GamePlayer, theme: Theme): boolean;
}

/** Returns the rewards that the player hasn't claimed in the season that ends. */
function getUnclaimedRewards(record: GamePlayer): ItemCount[] {
  const theme = getTheme(record);
  const progress = theme && getProgress(record, theme);
  if (!progress) return [];
  const openTracks = Object.values(trackByType).filter((track) => track?.isOpen(record, theme));
  const levels = rewardRows.filter(({ bp, Level }) => bp === theme.ID && Level <= progress.Level);
  const levelRewards = levels.flatMap((row) => {
    const claimed = record.BattlePassMgr.BattlePassItems.get(row.ID);
    return openTracks.flatMap((track) =>
      track && !claimed?.[track.flag] ? parseItems(row[track.reward]) : [],
    );
  });
  const extraCount = progress.Level < theme.levellimit ? 0 : Math.floor(progress.Count / theme.ExtraExp);
  const extraCountLeft = Math.min(extraCount, theme.advancedCount - record.BattlePassMgr.extraCount);
  return [
    ...levelRewards,
    ...parseItems(theme.advancedReward).map((item) => ({ ...item, count: item.count * extraCountLeft })),
  ];
}

export const handlers: Handlers = {
  Get_Battle_pass_Rewards({ record }, { ID, Type, ItemId }) {
    const theme = getTheme(record);
    const row = tables.BattlePassRewardConfigData.getOne(requireInteger(ID));
    const track = trackByType[requireInteger(Type)];
    if (!row || !track || !row[track.reward]) throw new RequestError(Code.IllegalParameter);
    if (row.bp !== theme?.ID) throw new RequestError(Code.JustEnded);
    const level = getProgress(record, theme)?.Level ?? 0;
    if (level < row.Level || !track.isOpen(record, theme)) throw new RequestError(Code.Locked);
    if (record.BattlePassMgr.BattlePassItems.get(row.ID)?.[track.flag]) {
      throw new RequestError(Code.AlreadyClaimed);
    }
    const reward = row[track.reward];
    const selectedItemId = requireInteger(ItemId ?? 0);
    // A box with a choice stays closed, unless the player has already chosen.
    const items = selectedItemId ? applyChoice(record, reward, selectedItemId) : parseItems(reward);
    record.BattlePassMgr.BattlePassItems.getOrCreate(row.ID)[track.flag] = 1;
    return { Rewards: give(record, items) };
  },

  Get_Battle_pass_Extra_Rewards({ record }) {
    const theme = getTheme(record);
    const progress = theme && getProgress(record, theme);
    const pass = record.BattlePassMgr;
    if (!progress || progress.Level < theme.levellimit || progress.Count < theme.ExtraExp) {
      throw new RequestError(Code.NotServed);
    }
    if (pass.extraCount >= theme.advancedCount) throw new RequestError(Code.AlreadyClaimed);
    progress.Count -= theme.ExtraExp;
    pass.extraCount += 1;
    return { Rewards: give(record, parseItems(theme.advancedReward)) };
  },

  /** Starts the next season early for players who have reached the last level of the current one. */
  Refresh_Battle_Pass(player) {
    const { record } = player;
    const theme = getTheme(record);
    const next = findNextTheme(record);
    const level = (theme && getProgress(record, theme)?.Level) ?? 0;
    // Show no error, because the season may have ended while the player was asked whether to leave it.
    if (!theme || !next || level < theme.levellimit) throw new RequestError(Code.NotServed);
    beginSeason(player, next);
  },
};
