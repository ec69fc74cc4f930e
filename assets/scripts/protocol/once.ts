const running = new Set<unknown>();

/**
 * Does what a second tap must not do again: while work of the same key is under way, nothing begins and nothing comes
 * back. The key ends with the work, however that ends.
 */
export async function once<Result>(key: unknown, work: () => Promise<Result>): Promise<Result | undefined> {
  if (running.has(key)) return undefined;
  running.add(key);
  try {
    return await work();
  } finally {
    running.delete(key);
  }
}
