/** Lists of entries by two keys. */
export class MultiMap<Outer, Inner, Entry> {
  readonly multiMap = new Map<Outer, Map<Inner, Entry[]>>();

  constructor(readonly _TAG: string) {}

  addMap(outer: Outer, inner: Inner, entry: Entry) {
    const lists = this.multiMap.get(outer) ?? new Map<Inner, Entry[]>();
    this.multiMap.set(outer, lists);
    lists.set(inner, [...(lists.get(inner) ?? []), entry]);
  }

  getMap(outer: Outer, inner: Inner): readonly Entry[] {
    return this.multiMap.get(outer)?.get(inner) ?? [];
  }

  /** Removes the matching entries, by default all of them. Returns how many were removed. */
  delMap(outer: Outer, inner: Inner, matches: (entry: Entry) => boolean = () => true) {
    const lists = this.multiMap.get(outer);
    const list = lists?.get(inner);
    if (!lists || !list) return 0;
    const remainingEntries = list.filter((entry) => !matches(entry));
    if (remainingEntries.length > 0) lists.set(inner, remainingEntries);
    else lists.delete(inner);
    if (lists.size === 0) this.multiMap.delete(outer);
    return list.length - remainingEntries.length;
  }
}
