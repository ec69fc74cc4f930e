import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { allowance } from "../allowance";
import { stackOf } from "../bag";
import { COIN } from "../items";
import { type Player, resend } from "../player";
import { stages } from "../tables";

/** Coins of fights that ended while the connection was down still count, those of a long absence do not. */
const LONGEST_WAIT = TIME_ONE_MIN_MSEC;

/**
 * Pays the coins that the client has counted for defeated monsters since it last told. Nobody defeats more than
 * what one boss is worth in a second.
 */
export function takeLoot(player: Player, claimed: number) {
  const stage = stages.getOne(player.record.MaxProgress);
  const perSecond = stages.getField(stage?.BossFieldID ?? 0, "Reward") ?? stage?.Reward ?? 0;
  const time = allowance(player, "loot", LONGEST_WAIT);
  const paid = Math.min(claimed, Math.ceil((perSecond * time.left) / 1000));
  const coins = stackOf(player.record, COIN);
  coins.Count += paid;
  if (paid > 0) time.use((paid / perSecond) * 1000);
  // The client has added them already, and spent some perhaps.
  resend(coins, "Count");
}
