import type { GameMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import { WEEK_PASS_PRODUCT_ROW } from "#scripts/game_data/rules/shop_rules";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { give } from "../bag";
import { getNextWeeklyReset } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import type { Quest } from "../quest_progress";
import { Code, RequestError, requireRow } from "../request_error";
import { loadedTables, tables } from "../tables";
import { mailUnclaimedRewards } from "../unclaimed_rewards";
import type { PurchaseEffect } from "./purchase_effects";

type Step = TableRow<"WeekBattelPassData">;

/** Pools of the daily and weekly quests, which share a page with the pass. */
const QUEST_POOLS: readonly number[] = [1, 82];

const steps = new ConfigData(loadedTables.WeekBattelPassData);

export function onNewWeek(player: Player) {
  const pass = player.record.WeekBattlePassMgr;
  mailUnclaimedRewards(player, getUnclaimedRewards(pass));
  pass.Score = 0;
  pass.IsPaid = 0;
  for (const claimed of [pass.FreeRewardMap, pass.PayRewardMap]) claimed.clear();
  pass.NextRefreshTs = getNextWeeklyReset() / 1000;
}

function getUnclaimedRewards({
  Score,
  IsPaid,
  FreeRewardMap,
  PayRewardMap,
}: GamePlayer["WeekBattlePassMgr"]) {
  return Object.values(steps.getAll()).flatMap(({ ID, BpScore, FreeReward, Reward }) => {
    if (Score < BpScore) return [];
    const free = FreeRewardMap.get(ID) ? [] : parseItems(FreeReward);
    return IsPaid && !PayRewardMap.get(ID) ? [...free, ...parseItems(Reward)] : free;
  });
}

/** Adds a point if the claimed quest is in one of the pass's pools. */
export function scoreQuest({ WeekBattlePassMgr }: GamePlayer, { poolId }: Quest) {
  if (QUEST_POOLS.includes(poolId)) WeekBattlePassMgr.Score += 1;
}

export const openPaidRewards: PurchaseEffect = ({ record }, { productId }) => {
  if (productId === tables.GlobalConfigData.getOne(WEEK_PASS_PRODUCT_ROW)?.Value)
    record.WeekBattlePassMgr.IsPaid = 1;
};

/**
 * Claims without enough points or without the pass fail with `JustEnded`, because both are reset when the
 * week ends.
 */
export const handlers: Handlers = {
  WeekBattlePassTakeFreeReward({ record }, { CfgId }) {
    return takeReward(record, record.WeekBattlePassMgr.FreeRewardMap, CfgId, ({ FreeReward }) => FreeReward);
  },

  WeekBattlePassTakePaidReward({ record }, { CfgId }) {
    if (!record.WeekBattlePassMgr.IsPaid) throw new RequestError(Code.JustEnded);
    return takeReward(record, record.WeekBattlePassMgr.PayRewardMap, CfgId, ({ Reward }) => Reward);
  },
};

function takeReward(
  record: GamePlayer,
  claimedIds: GameMap,
  stepId: unknown,
  getRewards: (step: Step) => string[],
) {
  const step = requireRow(steps, stepId);
  if (record.WeekBattlePassMgr.Score < step.BpScore) throw new RequestError(Code.JustEnded);
  if (claimedIds.get(step.ID)) throw new RequestError(Code.AlreadyClaimed);
  claimedIds.add(step.ID, 1);
  return { Rewards: give(record, parseItems(getRewards(step))) };
}
