/** Bytes that any server and all that stands before it should take. */
const MODEST = 1 << 15;

/** Bytes that the hits of one fight may take in the report that goes to the server; what comes later stays out. */
export const fightReport = {
  longest: 1 << 19,

  /** Somewhere on the way nobody takes a message of so many bytes: the next fights must get through. */
  shorten(refused: number) {
    this.longest = Math.min(this.longest, MODEST, refused / 2);
  },
};
