/**
 * The only source of random numbers in a fight. A replay from the same seed draws the same numbers in the
 * same order.
 */
export class GameRandom {
  /**
   * The complete state, updated with each draw: a generator created from it continues with the next number.
   * So the seed reported at the start of a fight reproduces it, even if the field has had other fights
   * before.
   */
  _rand_seed: number;

  constructor(seed: number) {
    this._rand_seed = seed >>> 0;
  }

  /** Returns an integer from low to high, both included. Always draws exactly one number. */
  RandRange(low: number, high: number): number {
    const first = Math.ceil(Math.min(low, high));
    const last = Math.floor(Math.max(low, high));
    return first + Math.floor((this.drawNumber() / 2 ** 32) * (last - first + 1));
  }

  /** Steps through all 32-bit numbers and mixes their bits: each number occurs once per period. */
  private drawNumber() {
    this._rand_seed = (this._rand_seed + 0x9e3779b9) >>> 0;
    let mixed = this._rand_seed;
    mixed = Math.imul(mixed ^ (mixed >>> 16), 0x7feb352d);
    mixed = Math.imul(mixed ^ (mixed >>> 15), 0x846ca68b);
    return (mixed ^ (mixed >>> 16)) >>> 0;
  }
}
