import type { Player } from "#server/game/player";
import { addPayment, events } from "#server/game/shop/accumulated_recharge";

/** Rounds up sums from versions before 30 December 2026, which may end just below a reward that was reached. */
export function settle({ record }: Player) {
  for (const { act, getProgress } of events) addPayment(0, act, getProgress(record));
  // Packs were one token coin short of a full hundred. Today's have full hundreds, so this changes nothing for them.
  const { GameTokenActMgr } = record.ActivityManager;
  GameTokenActMgr.GameTokenNum = 100 * Math.ceil(GameTokenActMgr.GameTokenNum / 100);
}
