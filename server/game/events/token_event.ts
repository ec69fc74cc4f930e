import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { TOKEN_COIN_ID } from "../items";
import type { Player } from "../player";
import { Code, RequestError, requireRow } from "../request_error";
import type { PurchaseEffect } from "../shop/purchase_effects";
import { loadedTables, tables } from "../tables";
import { updateEventRun } from "../unclaimed_rewards";
import { isRunningFor } from "./event_times";

const tiers = new ConfigData(loadedTables.DBProcessConfigData);

const findEvent = () => tables.ActivityConfigData.getCfgsByType("DBProcess")?.[0];

export function settle(player: Player) {
  const progress = player.record.ActivityManager.GameTokenActMgr;
  const row = findEvent();
  if (!row) return;
  updateEventRun(player, row, {
    edition: progress.Version,
    collect: () => collectRewards(player.record),
    begin(edition) {
      progress.Version = edition;
      progress.GameTokenNum = 0;
      progress.ProgressRewards.clear();
    },
  });
}

function collectRewards({ ActivityManager }: GamePlayer) {
  const { GameTokenNum, ProgressRewards } = ActivityManager.GameTokenActMgr;
  return Object.values(tiers.getAll()).flatMap(({ ID, count, reward }) => {
    if (GameTokenNum < count || ProgressRewards.get(ID)) return [];
    ProgressRewards.add(ID, 1);
    return parseItems(reward);
  });
}

/** Adds the token coins of a purchase, which is the only way to get them. */
export const countTokenCoins: PurchaseEffect = ({ record }, { content }) => {
  if (!isRunningFor(record, findEvent())) return;
  const coins = parseItems(content).filter(({ itemId }) => itemId === TOKEN_COIN_ID);
  for (const { count } of coins) record.ActivityManager.GameTokenActMgr.GameTokenNum += count;
};

export const handlers: Handlers = {
  GetGameTokenProcessReward({ record }, { RewardId }) {
    const tier = requireRow(tiers, RewardId);
    const progress = record.ActivityManager.GameTokenActMgr;
    // If the tier wasn't reached, the next run must have begun and reset the counters.
    const isReached = isRunningFor(record, findEvent()) && progress.GameTokenNum >= tier.count;
    if (!isReached) throw new RequestError(Code.JustEnded);
    if (progress.ProgressRewards.get(tier.ID)) throw new RequestError(Code.AlreadyClaimed);
    progress.ProgressRewards.add(tier.ID, 1);
    return { RewardId: tier.ID, Items: give(record, parseItems(tier.reward)) };
  },
};
