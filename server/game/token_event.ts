/*
 * Rewards players for the token coins they buy during a timed event. While the event runs,
 * countTokenCoins adds purchased coins to a total in the player's record, and the handler compares
 * this total with a grade's count before it gives the reward. In a new edition, settle has to run
 * before both, because neither of them checks the version.
 */
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "./bag";
import { seconds, timeOf } from "./days";
import type { Handlers } from "./handler";
import type { Player } from "./player";
import type { PurchaseEffect } from "./purchase_effects";
import { Code, Refusal, whole } from "./refusal";
import { loaded, tables } from "./tables";

const TOKEN_COIN = 11011007;

const grades = new ConfigData(loaded.DBProcessConfigData);

const event = () => tables.ActivityConfigData.getCfgsByType("DBProcess")?.[0];

function isRunning() {
  const row = event();
  if (!row) return false;
  const passed = seconds() - timeOf(row.BeginTime) / 1000;
  // RunTime is in minutes: with 90, the event runs for 5400 seconds, both ends included.
  return passed >= 0 && passed <= row.RunTime * 60;
}

/** Each edition of the event counts anew. */
export function settle({ record }: Player) {
  const progress = record.ActivityManager.GameTokenActMgr;
  // Without an event row the version is 0, so progress from a numbered edition is cleared then
  // too.
  const version = Number(event()?.Version ?? 0);
  if (progress.Version === version) return;
  progress.Version = version;
  progress.GameTokenNum = 0;
  for (const grade of progress.ProgressRewards.keys()) progress.ProgressRewards.remove(grade);
}

/** Token coins come with purchases only, so this sees all of them. */
export const countTokenCoins: PurchaseEffect = ({ ActivityManager }, { content }) => {
  if (!isRunning()) return;
  const coins = parseItems(content).filter(({ itemId }) => itemId === TOKEN_COIN);
  for (const { count } of coins) ActivityManager.GameTokenActMgr.GameTokenNum += count;
};

export const handlers: Handlers = {
  GetGameTokenProcessReward({ record }, { RewardId }) {
    const grade = grades.getOne(whole(RewardId));
    const progress = record.ActivityManager.GameTokenActMgr;
    if (!grade) throw new Refusal(Code.IllegalParameter);
    // A claim doesn't spend coins: a total of 30 is enough for grades with counts of 10 and 30.
    if (!isRunning() || progress.GameTokenNum < grade.count) throw new Refusal(Code.Locked);
    if (progress.ProgressRewards.get(grade.ID)) throw new Refusal(Code.AlreadyClaimed);
    progress.ProgressRewards.add(grade.ID, 1);
    return { RewardId: grade.ID, Items: give(record, parseItems(grade.reward)) };
  },
};
