import type { ArrangedFight } from "#server/game/fights/arranged_fights";

/** What the health and the blows of monsters are multiplied by. */
export interface Power {
  health: number;
  attack: number;
}

/** A fight whose monsters can be made stronger and weaker. */
export interface Test {
  /** Fights once against monsters of that power. */
  fight(power: Power): ArrangedFight;
  /** Seconds that it is to last. */
  lasts: number;
}

/** Of the blows under which he would fall, so many reach him. */
const DANGER = 0.6;
/** How close a guess has to come. */
const CLOSE = 1.1;
const MOST_TRIES = 12;
/** Nobody falls under these. */
const HARMLESS = 1e-6;

/** The power of the monsters that are a match for somebody: he beats them in time, and feels it. */
export function matchFor({ fight, lasts }: Test, guess: Power): Power {
  let { health } = guess;
  for (let tries = 0; tries < MOST_TRIES; tries++) {
    const { isWon, duration } = fight({ health, attack: guess.attack * HARMLESS });
    // Who runs out of time may have dealt a tenth of it or nothing at all.
    const share = isWon ? (1000 * lasts) / duration : 0.3;
    if (share < CLOSE && share > 1 / CLOSE) break;
    health *= share;
  }

  let { attack } = guess;
  let [survived, deadly] = [0, Number.POSITIVE_INFINITY];
  for (let tries = 0; tries < MOST_TRIES && deadly > survived * CLOSE; tries++) {
    if (fight({ health, attack }).isWon) survived = attack;
    else deadly = attack;
    if (deadly === Number.POSITIVE_INFINITY) attack *= 3;
    else attack = survived > 0 ? Math.sqrt(survived * deadly) : attack / 3;
  }
  return { health, attack: survived * DANGER };
}
