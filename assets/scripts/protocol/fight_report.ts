/** Size in bytes that every server and proxy should accept. */
const SAFE_BYTES = 1 << 15;

/** Maximum size in bytes of a fight's hits in the report to the server. Later hits are left out. */
export const fightReport = {
  maxBytes: 1 << 19,

  /**
   * Lowers the limit after a report of `refused` bytes wasn't accepted, so that the next ones get through.
   */
  shorten(refused: number) {
    this.maxBytes = Math.min(this.maxBytes, SAFE_BYTES, refused / 2);
  },
};
