/**
 * The one source of chance in a fight. Whoever replays the fight from the same seed draws the same numbers
 * in the same order.
 */
export class GameRandom {
  /**
   * Follows the draws, and is all the state there is: a generator built from it goes on with the very next
   * number. So the seed that a fight reports at its start replays that fight, even when the field has fought
   * others before.
   */
  _rand_seed: number;

  constructor(seed: number) {
    this._rand_seed = seed >>> 0;
  }

  /** A whole number from low to high, both included. Draws once, whatever the bounds. */
  RandRange(low: number, high: number): number {
    const first = Math.ceil(Math.min(low, high));
    const last = Math.floor(Math.max(low, high));
    return first + Math.floor((this.next() / 2 ** 32) * (last - first + 1));
  }

  /** A counter whose step visits all 32-bit numbers, with its bits mixed: every number once a round. */
  private next() {
    this._rand_seed = (this._rand_seed + 0x9e3779b9) >>> 0;
    let mixed = this._rand_seed;
    mixed = Math.imul(mixed ^ (mixed >>> 16), 0x7feb352d);
    mixed = Math.imul(mixed ^ (mixed >>> 15), 0x846ca68b);
    return (mixed ^ (mixed >>> 16)) >>> 0;
  }
}
