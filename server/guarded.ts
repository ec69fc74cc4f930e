/** Does work that nobody waits for. What goes wrong in it is told, and never ends the services for everybody. */
export function guarded(what: string, work: () => void) {
  try {
    work();
  } catch (error) {
    console.error(`${what} failed:`, error);
  }
}

/** Does something again and again, for as long as the services run. */
export const every = (milliseconds: number, what: string, work: () => void) =>
  setInterval(() => guarded(what, work), milliseconds).unref();
