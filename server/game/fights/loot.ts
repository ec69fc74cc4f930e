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
export function payFightCoins(player: Player, claimed: number) {
  const stage = stages.getOne(player.record.MaxProgress);
  const perSecond = stages.getField(stage?.BossFieldID ?? 0, "Reward") ?? stage?.Reward ?? 0;
  const time = getAllowance(player, "loot", MAX_COUNTED_MS);
  const paid = Math.min(claimed, Math.ceil((perSecond * time.left) / 1000));
  const coins = getOrCreateStack(player.record, COIN_ID);
  coins.Count += paid;
  if (paid > 0) time.use((paid / perSecond) * 1000);
  // Send the coins even if they haven't changed: the client has already added its own count, and may have
  // spent some.
  resend(coins, "Count");
}
