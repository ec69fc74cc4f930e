const counts = new Map<string, number>();

/** Number of times that each effect is currently on the screen. */
export const Counter = {
  GetCount(effectId: string) {
    return counts.get(effectId) ?? 0;
  },

  add(effectId: string, change: 1 | -1) {
    counts.set(effectId, Math.max(0, Counter.GetCount(effectId) + change));
  },

  all(): [effectId: string, count: number][] {
    return [...counts].filter(([, count]) => count > 0);
  },

  clear() {
    counts.clear();
  },
};
