/** A barbecue on somebody's land, once it has been touched. Times are in milliseconds. */
export interface Grill {
  /** 1 small, 2 middle, 3 big. */
  type: number;
  /** How long it takes and what it brings, as a place in the lists of its row. */
  grade: number;
  /** 0 for nobody. */
  holder: number;
  from: number;
  until: number;
  isEaten?: boolean;
}

/** A barbecue that a player waits for, on whose land ever. */
export interface Stake extends Grill {
  owner: number;
  robbedBy?: number;
  /** The player has heard that it is done. */
  isTold?: boolean;
}

/** Whose vassal somebody is. Times are in seconds. */
export interface Bond {
  /** 0 for nobody: he has freed himself. */
  liege: number;
  since: number;
  /** Up to when the liege has collected. */
  collected: number;
}

export interface Report {
  id: number;
  type: number;
  /** Milliseconds. */
  at: number;
  other: number;
  isRead: boolean;
}

/** What only those have who really play. */
export interface Home {
  /** Since when others can come, in seconds. */
  opened: number;
  /** As it was at a time, in milliseconds. */
  energy: { points: number; at: number };
  /** By size. */
  stakes: Record<number, Stake>;
  /** Coins of former vassals. */
  coins: number;
  /** The newest last. */
  reports: Report[];
  lastReport: number;
  /** Up to when inhabitants have called, in milliseconds. */
  visitedUntil: number;
}

declare module "../shared_book" {
  /** What has happened on the lands. All else follows from whose they are and from the time. */
  interface SharedSlots {
    /** By vassal. */
    bonds: Record<number, Bond>;
  }
  interface SharedShelves {
    /** Both by the owner of the land. */
    grills: Grill;
    homes: Home;
  }
}
