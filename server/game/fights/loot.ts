import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { getAllowance } from "../allowance";
import { getOrCreateStack } from "../bag";
import { COIN_ID } from "../items";
import { type Player, resend } from "../player";
import { stages } from "../tables";

/**
 * Maximum number of milliseconds for which coins are paid. It covers a lost connection, but not a long
 * absence.
 */
const MAX_COUNTED_MS = TIME_ONE_MIN_MSEC;

/**
 * Pays the coins that the client has counted for defeated monsters since its last report, at most a boss's
 * reward per second.
 */
export function payFightCoins(player: Player, claimedCoins: number) {
  const stage = stages.getOne(player.record.MaxProgress);
  const coinsPerSecond = stages.getField(stage?.BossFieldID ?? 0, "Reward") ?? stage?.Reward ?? 0;
  const time = getAllowance(player, "loot", MAX_COUNTED_MS);
  const paidCoins = Math.min(claimedCoins, Math.ceil((coinsPerSecond * time.left) / 1000));
  const coins = getOrCreateStack(player.record, COIN_ID);
  coins.Count += paidCoins;
  if (paidCoins > 0) time.use((paidCoins / coinsPerSecond) * 1000);
  // Send the coins even if they haven't changed: the client has already added its own count, and may have
  // spent some.
  resend(coins, "Count");
}
