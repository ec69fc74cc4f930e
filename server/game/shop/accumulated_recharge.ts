import type { GamePlayer } from "#scripts/entity/game_player";
import { CLAIMED } from "#scripts/game_data/rules/claims";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { getNowInSeconds } from "../days";
import { isRunningFor } from "../events/event_times";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { updateEventRun } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";
import { getPrice, getSum } from "./prices";
import { hasTokenCoins } from "./products";
import type { PurchaseEffect } from "./purchase_effects";

const { AccumulateRechargeConfigData, ActivityConfigData } = tables;
const steps = Object.values(AccumulateRechargeConfigData.getAll());

/** State of a step that can be claimed. */
const CLAIMABLE_STATE = 0;

/**
 * The event for new players and the event for all others, each with its row in the table and the player's
 * progress.
 */
export const events = [
  { act: 14, getProgress: (record: GamePlayer) => record.ActivityManager.NewPlayerAccumulateRechargeMgr },
  { act: 15, getProgress: (record: GamePlayer) => record.ActivityManager.AccumulateRechargeMgr },
];

type Progress = ReturnType<(typeof events)[number]["getProgress"]>;

function isOpen(record: GamePlayer, act: number) {
  const row = ActivityConfigData.getOne(act);
  return row !== undefined && isUnlocked(record, row.ActType) && isRunningFor(record, row);
}

export function settle(player: Player) {
  for (const { act, getProgress } of events) {
    const progress = getProgress(player.record);
    const row = ActivityConfigData.getOne(act);
    if (!row) continue;
    updateEventRun(player, row, {
      edition: Number(progress.Version),
      collect: () => collectRewards(progress),
      begin(edition) {
        // Keep the type, because one of the two events stores the version as a string.
        Object.assign(progress, { Version: typeof progress.Version === "string" ? `${edition}` : edition });
        progress.PeriodPay = 0;
        progress.ReceiveInfos.clear();
      },
    });
  }
}

function collectRewards({ ReceiveInfos }: Progress) {
  return steps.flatMap(({ ID, content }) => {
    if (ReceiveInfos.get(ID) !== CLAIMABLE_STATE) return [];
    ReceiveInfos.add(ID, CLAIMED);
    return parseItems(content);
  });
}

/**
 * Adds a price. Prices and steps end a cent below a round sum, so the total is rounded up: two packs for 4.99
 * reach the step at 9.99.
 */
export function addPayment(price: number, act: number, progress: Progress) {
  progress.PeriodPay = Math.ceil(Number((10 * (progress.PeriodPay + price)).toFixed(1))) / 10;
  for (const { ID, activetyID, count, us_count } of steps) {
    const isReached = activetyID === act && progress.PeriodPay >= getSum({ count, us_count });
    if (isReached && progress.ReceiveInfos.get(ID) === undefined)
      progress.ReceiveInfos.add(ID, CLAIMABLE_STATE);
  }
}

export const countRecharge: PurchaseEffect = ({ record }, product) => {
  if (hasTokenCoins(product)) return;
  for (const { act, getProgress } of events)
    if (isOpen(record, act)) addPayment(getPrice(product), act, getProgress(record));
};

/** Marks an event's daily gift as claimed today. */
export function recordEventGift(record: GamePlayer, act: number) {
  const event = events.find((candidate) => candidate.act === act);
  if (event) event.getProgress(record).lastGetFree = getNowInSeconds();
}

export const handlers: Handlers = {
  RechargeActGetReward({ record }, { ActId, TaskId }) {
    const event = events.find(({ act }) => act === requireInteger(ActId));
    const step = AccumulateRechargeConfigData.getOne(requireInteger(TaskId));
    if (!event || step?.activetyID !== event.act) throw new RequestError(Code.IllegalParameter);
    const { ReceiveInfos } = event.getProgress(record);
    const stepState = ReceiveInfos.get(step.ID);
    if (!isOpen(record, event.act)) throw new RequestError(Code.JustEnded);
    if (stepState === undefined) throw new RequestError(Code.Locked);
    if (stepState !== CLAIMABLE_STATE) throw new RequestError(Code.AlreadyClaimed);
    ReceiveInfos.add(step.ID, CLAIMED);
    return { Rewards: give(record, parseItems(step.content)) };
  },
};
