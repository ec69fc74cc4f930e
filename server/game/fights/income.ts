import type { GamePlayer } from "#scripts/entity/game_player";
import { getPropValue } from "../properties";
import { stages } from "../tables";

/** Returns the coins that the main line earns per minute while the player is away. */
export function getCoinsPerMinute(record: GamePlayer) {
  const income = stages.getField(record.MaxProgress, "CoinIncome") ?? 0;
  return (
    income * (1 + getPropValue(record, "CoinAdditionProp")) * (1 + getPropValue(record, "ExpendRewardProp"))
  );
}
