/** Every pool by its name, for those who count what they hold. */
export const objPools = new Map<string, ObjPool<unknown>>();

/** Objects that are used again: a fight makes hundreds of them a minute. */
export class ObjPool<T> {
  private readonly free: T[] = [];

  constructor(
    name: string,
    private readonly make: () => T,
  ) {
    objPools.set(name, this as ObjPool<unknown>);
  }

  get size() {
    return this.free.length;
  }

  get(): T {
    return this.free.pop() ?? this.make();
  }

  put(item: T) {
    this.free.push(item);
  }
}
