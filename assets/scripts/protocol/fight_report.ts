/** Size in bytes that every server and proxy should accept. */
const MODEST = 1 << 15;

/** Maximum size in bytes of a fight's hits in the report to the server. Later hits are left out. */
export const fightReport = {
  longest: 1 << 19,

  /**
   * Lowers the limit after a report of `refused` bytes wasn't accepted, so that the next ones get through.
   */
  shorten(refused: number) {
    this.longest = Math.min(this.longest, MODEST, refused / 2);
  },
};
