/** What was told already. Clients can bring about the same as often as they like, and must not fill the log with it. */
const told = new Set<string>();

function tellOnce(kind: string, tell: () => void) {
  if (told.has(kind)) return;
  told.add(kind);
  tell();
}

/** Warns of a kind of thing that clients send, in one line and once. */
export const warnOnce = (kind: string, ...reason: string[]) =>
  tellOnce(kind, () => console.warn(kind, ...reason));

/** Tells what went wrong. Where the same place in the code fails again, whoever brings it about, it is known already. */
export function tellFailure(what: string, error: unknown) {
  const stack = error instanceof Error ? error.stack?.match(/^ +at .*/gm)?.join() : undefined;
  tellOnce(stack ?? `${what} ${error}`, () => console.error(`${what} failed:`, error));
}

/** Does work that may fail alone: what goes wrong in it is told, and never ends the services for everybody. */
export function guarded<Result>(what: string, work: () => Result): Result | undefined {
  try {
    return work();
  } catch (error) {
    tellFailure(what, error);
    return undefined;
  }
}

/** Does all of it, whatever fails on the way. What went wrong first is thrown in the end, the rest is told. */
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
  for (const error of others) tellFailure("Another step", error);
  if (failures.length > 0) throw first;
}

/** Does something again and again, for as long as the services run. */
export const every = (milliseconds: number, what: string, work: () => void) =>
  setInterval(() => guarded(what, work), milliseconds).unref();
