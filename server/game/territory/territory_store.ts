/** A barbecue on a person's land, stored once it was changed. Times are in milliseconds. */
export interface Grill {
  /** Size: 1 is small, 2 medium, 3 large. */
  type: number;
  /** Index for the lists in its table row, which determine the duration and the rewards. */
  grade: number;
  /** ID of the person who has taken the grill, or 0. */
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
  /** ID of the liege, or 0 if the vassal is free again. */
  liege: number;
  since: number;
  /** Time up to which the liege has collected the tribute. */
  collected: number;
}

export interface Report {
  id: number;
  type: number;
  /** Time of the report, in milliseconds. */
  at: number;
  other: number;
  isRead: boolean;
}

/** Data about a land that only real players have. */
export interface Home {
  /** When the land was opened to others, in seconds. */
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
  /** Time up to which the visits of inhabitants have been simulated, in milliseconds. */
  visitedUntil: number;
}

declare module "../shared_store" {
  /** Everything that was changed on the lands. The rest is calculated from their owners and the time. */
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
