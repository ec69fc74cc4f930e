/**
 * Messages that were already logged. Clients can cause the same one any number of times, and must not fill
 * the log.
 */
const loggedKinds = new Set<string>();

function logOnce(kind: string, log: () => void) {
  if (loggedKinds.has(kind)) return;
  loggedKinds.add(kind);
  log();
}

/** Warns about a kind of client behavior, in one line and only once. */
export const warnOnce = (kind: string, ...reason: string[]) =>
  logOnce(kind, () => console.warn(kind, ...reason));

/** Logs an error, but only once for the same place in the code. */
export function logFailure(description: string, error: unknown) {
  const stack = error instanceof Error ? error.stack?.match(/^ +at .*/gm)?.join() : undefined;
  logOnce(stack ?? `${description} ${error}`, () => console.error(`${description} failed:`, error));
}

/** Runs work that may fail: an error is logged, and doesn't end the server. */
export function runSafely<Result>(description: string, work: () => Result): Result | undefined {
  try {
    return work();
  } catch (error) {
    logFailure(description, error);
    return undefined;
  }
}

/** Runs all functions, even if some fail. Throws the first error at the end and logs the others. */
export function runAll<Argument>(tasks: readonly ((given: Argument) => void)[], argument: Argument) {
  const failures: unknown[] = [];
  for (const task of tasks) {
    try {
      task(argument);
    } catch (error) {
      failures.push(error);
    }
  }
  const [first, ...others] = failures;
  for (const error of others) logFailure("Another step of the same update", error);
  if (failures.length > 0) throw first;
}

/** Repeats work at an interval for as long as the server runs. */
export const runEvery = (milliseconds: number, description: string, work: () => void) =>
  setInterval(() => runSafely(description, work), milliseconds).unref();
