import type { GamePlayer } from "#scripts/entity/game_player";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { fightStage } from "./arranged_fights";
import { renewBlessings } from "./claimed_victory";

/**
 * Maximum factor by which the damage that a client claims may exceed the damage in the server's own
 * simulation, or the player's fighting power if that is higher.
 */
const MAX_LUCK_FACTOR = 4;

/** Returns the damage that a client claims to have dealt to a boss, limited to what is plausible. */
export function getPlausibleDamage(
  claimedDamage: number,
  fightId: number,
  stageId: number,
  record: GamePlayer,
) {
  let power = 0;
  const prepare = (player: GamePlayer) => {
    renewBlessings(player);
    power = getFightingPower(player);
  };
  const simulated = fightStage(fightId, stageId, record, { prepare }).FightDamage;
  const maxDamage = MAX_LUCK_FACTOR * Math.max(simulated, power);
  return Math.round(Math.min(Math.max(0, claimedDamage), maxDamage));
}
