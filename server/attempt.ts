/** For work that no request started: what one war or one player throws must not end the services for everybody. */
export function attempt(what: string, work: () => void) {
  try {
    work();
  } catch (error) {
    console.error(`${what} failed:`, error);
  }
}
