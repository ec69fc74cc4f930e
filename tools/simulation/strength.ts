import type { ArrangedFight } from "#server/game/fights/arranged_fights";

/** Factors for the health and the attack of monsters. */
export interface Power {
  health: number;
  attack: number;
}

/** A fight whose monsters can be made stronger or weaker. */
export interface StrengthTest {
  /** Fights once against monsters of this strength. */
  fight(power: Power): ArrangedFight;
  /** Seconds that the fight should last. */
  seconds: number;
}

/** Attack of the monsters, as a share of what the player barely survives. */
const ATTACK_SHARE = 0.6;
/** Maximum factor by which a guess may be off. */
const MAX_GUESS_FACTOR = 1.1;
const MAX_ATTEMPTS = 12;
const HARMLESS_FACTOR = 1e-6;

/** Returns the strength of monsters that match a player, who beats them in time, but not without damage. */
export function findMatchingStrength({ fight, seconds }: StrengthTest, guess: Power): Power {
  let { health } = guess;
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    const { isWon, duration } = fight({ health, attack: guess.attack * HARMLESS_FACTOR });
    // Reduce the health by a fixed factor after a defeat, because it isn't known how much damage was dealt.
    const factor = isWon ? (1000 * seconds) / duration : 0.3;
    if (factor < MAX_GUESS_FACTOR && factor > 1 / MAX_GUESS_FACTOR) break;
    health *= factor;
  }

  let { attack } = guess;
  let survivedAttack = 0;
  let deadlyAttack = Number.POSITIVE_INFINITY;
  for (
    let attempt = 0;
    attempt < MAX_ATTEMPTS && deadlyAttack > survivedAttack * MAX_GUESS_FACTOR;
    attempt++
  ) {
    if (fight({ health, attack }).isWon) survivedAttack = attack;
    else deadlyAttack = attack;
    if (deadlyAttack === Number.POSITIVE_INFINITY) attack *= 3;
    else attack = survivedAttack > 0 ? Math.sqrt(survivedAttack * deadlyAttack) : attack / 3;
  }
  return { health, attack: survivedAttack * ATTACK_SHARE };
}
