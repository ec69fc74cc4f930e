/** A barbecue on a person's land, once somebody has changed it. Times are in milliseconds. */
export interface Grill {
  /** 1 small, 2 middle, 3 big. */
  type: number;
  /** Determines how long it takes and what it brings. An index for the lists in its row. */
  grade: number;
  /** 0 if it is free. */
  holder: number;
  from: number;
  until: number;
  isEaten?: boolean;
}

/** A barbecue that a player is waiting for, on any land. */
export interface OwnBarbecue extends Grill {
  owner: number;
  robbedBy?: number;
  /** Whether the player was notified that it is done. */
  isTold?: boolean;
}

/** A vassal's service. Times are in seconds. */
export interface Vassalage {
  /** 0 if the vassal is free again. */
  liege: number;
  since: number;
  /** Time up to which the liege has collected the tribute. */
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

/** Data about a land that only real players have. */
export interface Home {
  /** Since when others can come, in seconds. */
  opened: number;
  /** Energy as it was at a time in milliseconds. */
  energy: { points: number; at: number };
  /** By size. */
  stakes: Record<number, OwnBarbecue>;
  /** Coins from former vassals. */
  coins: number;
  /** The newest last. */
  reports: Report[];
  lastReport: number;
  /** Time up to which the visits of inhabitants have happened, in milliseconds. */
  visitedUntil: number;
}

declare module "../shared_store" {
  /** Everything that has happened on the lands. All else follows from their owners and from the time. */
  interface SharedValues {
    /** By vassal. */
    bonds: Record<number, Vassalage>;
  }
  interface SharedCollections {
    /** Both by the ID of the land's owner. */
    grills: Grill;
    homes: Home;
  }
}
