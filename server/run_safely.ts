import { clock } from "#engine/clock";

/** Milliseconds until the same message is logged again. */
const REPEAT_MS = 24 * 3_600_000;

/**
 * Messages that were already logged. Clients can cause the same one any number of times, and must not fill
 * the log.
 */
const loggedKinds = new Map<string, { loggedAt: number; omittedCount: number }>();

/** Logs each kind of message once a day, with the number of times that it was omitted since the last one. */
function logDaily(kind: string, log: (...note: string[]) => void) {
  const last = loggedKinds.get(kind);
  if (last && clock.steady() < last.loggedAt + REPEAT_MS) return void last.omittedCount++;
  loggedKinds.set(kind, { loggedAt: clock.steady(), omittedCount: 0 });
  log(...(last?.omittedCount ? [`(${last.omittedCount} more times since it was last logged)`] : []));
}

/** Warns about a kind of client behavior, in one line and only once a day. */
export const warnDaily = (kind: string, ...reason: string[]) =>
  logDaily(kind, (...note) => console.warn(kind, ...reason, ...note));

/** Logs an error, but only once a day for the same place in the code. */
export function logFailure(description: string, error: unknown) {
  const stack = error instanceof Error ? error.stack?.match(/^ +at .*/gm)?.join() : undefined;
  logDaily(stack ?? `${description} ${error}`, (...note) =>
    console.error(`${description} failed:`, error, ...note),
  );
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
