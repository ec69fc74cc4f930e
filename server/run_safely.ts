/**
 * Messages that were already logged. Clients can cause the same one any number of times, and must not fill
 * the log.
 */
const logged = new Set<string>();

function logOnce(kind: string, tell: () => void) {
  if (logged.has(kind)) return;
  logged.add(kind);
  tell();
}

/** Warns about a kind of client behavior, in one line and only once. */
export const warnOnce = (kind: string, ...reason: string[]) =>
  logOnce(kind, () => console.warn(kind, ...reason));

/** Logs an error, but only once for the same place in the code. */
export function logFailure(what: string, error: unknown) {
  const stack = error instanceof Error ? error.stack?.match(/^ +at .*/gm)?.join() : undefined;
  logOnce(stack ?? `${what} ${error}`, () => console.error(`${what} failed:`, error));
}

/** Runs work that may fail: an error is logged, and doesn't end the server. */
export function runSafely<Result>(what: string, work: () => Result): Result | undefined {
  try {
    return work();
  } catch (error) {
    logFailure(what, error);
    return undefined;
  }
}

/** Runs all functions, even if some fail. Throws the first error at the end and logs the others. */
export function runAll<Given>(works: readonly ((given: Given) => void)[], given: Given) {
  const failures: unknown[] = [];
  for (const work of works) {
    try {
      work(given);
    } catch (error) {
      failures.push(error);
    }
  }
  const [first, ...others] = failures;
  for (const error of others) logFailure("Another step of the same update", error);
  if (failures.length > 0) throw first;
}

/** Repeats work at an interval for as long as the server runs. */
export const runEvery = (milliseconds: number, what: string, work: () => void) =>
  setInterval(() => runSafely(what, work), milliseconds).unref();
