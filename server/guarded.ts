/** Messages already logged: clients can cause them any number of times, and must not fill the log. */
const told = new Set<string>();

function tellOnce(kind: string, tell: () => void) {
  if (told.has(kind)) return;
  told.add(kind);
  tell();
}

/** Warns about a kind of client behavior, in one line and only once. */
export const warnOnce = (kind: string, ...reason: string[]) =>
  tellOnce(kind, () => console.warn(kind, ...reason));

/** Logs an error, but only once for the same place in the code. */
export function tellFailure(what: string, error: unknown) {
  const stack = error instanceof Error ? error.stack?.match(/^ +at .*/gm)?.join() : undefined;
  tellOnce(stack ?? `${what} ${error}`, () => console.error(`${what} failed:`, error));
}

/** Runs work that may fail: an error is logged, and doesn't end the server. */
export function guarded<Result>(what: string, work: () => Result): Result | undefined {
  try {
    return work();
  } catch (error) {
    tellFailure(what, error);
    return undefined;
  }
}

/** Runs all functions, even if some fail. Throws the first error at the end and logs the others. */
export function doAll<Given>(works: readonly ((given: Given) => void)[], given: Given) {
  const failures: unknown[] = [];
  for (const work of works) {
    try {
      work(given);
    } catch (error) {
      failures.push(error);
    }
  }
  const [first, ...others] = failures;
  for (const error of others) tellFailure("Another step of the same update", error);
  if (failures.length > 0) throw first;
}

/** Repeats work at an interval for as long as the server runs. */
export const every = (milliseconds: number, what: string, work: () => void) =>
  setInterval(() => guarded(what, work), milliseconds).unref();
