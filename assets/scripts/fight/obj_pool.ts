/** All pools by name, for statistics. */
export const objPools = new Map<string, ObjPool<unknown>>();

/** A pool of objects for reuse, because a fight creates and drops them all the time. */
export class ObjPool<T> {
  private readonly unusedItems: T[] = [];

  constructor(
    name: string,
    private readonly createItem: () => T,
  ) {
    objPools.set(name, this as ObjPool<unknown>);
  }

  get size() {
    return this.unusedItems.length;
  }

  get(): T {
    return this.unusedItems.pop() ?? this.createItem();
  }

  put(item: T) {
    this.unusedItems.push(item);
  }
}
