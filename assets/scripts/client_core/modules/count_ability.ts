/** Named counters, for finding leaks. */
export class CountAbility {
  declare private counts?: Map<string, number>;

  addCount(key: string, delta = 1) {
    return this.setCount(key, this.getCount(key) + delta);
  }

  setCount(key: string, value: number) {
    this.counts ??= new Map();
    this.counts.set(key, value);
    return value;
  }

  getCount(key: string) {
    return this.counts?.get(key) ?? 0;
  }

  clearCount(key: string) {
    this.counts?.delete(key);
  }
}
