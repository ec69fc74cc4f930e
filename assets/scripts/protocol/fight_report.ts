/** Size in bytes that every server and proxy should accept. */
const SAFE_BYTES = 1 << 15;

/** Limits the hits of a fight in the report to the server. Later hits are left out. */
export const fightReportLimit = {
  /** Maximum size of the hits, in bytes. */
  maxBytes: 1 << 19,

  /**
   * Lowers the limit after a report of `refused` bytes wasn't accepted, so that the next reports get through.
   */
  shorten(refused: number) {
    this.maxBytes = Math.min(this.maxBytes, SAFE_BYTES, refused / 2);
  },
};
