const runningKeys = new Set<unknown>();

/**
 * Runs work that a second tap must not repeat. While work with the same key is running, nothing starts and
 * undefined is returned. The key is released when the work ends, even with an error.
 */
export async function runExclusively<Result>(
  key: unknown,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  if (runningKeys.has(key)) return undefined;
  runningKeys.add(key);
  try {
    return await work();
  } finally {
    runningKeys.delete(key);
  }
}
