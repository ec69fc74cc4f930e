/** A barbecue in a person's camp, stored once it was changed. Times are in milliseconds. */
export interface Grill {
  /** Size: 1 is small, 2 medium, 3 large. */
  type: number;
  /** Index into the lists of the barbecue's table row, for the duration and the rewards. */
  grade: number;
  /** ID of the person who has taken the grill, or 0. */
  holder: number;
  from: number;
  until: number;
  isEaten?: boolean;
}

/** A barbecue that a player has taken, in any camp. It may be in progress, done or robbed. */
export interface OwnBarbecue extends Grill {
  owner: number;
  robbedBy?: number;
  /** Whether the player was notified that the barbecue is done. */
  isTold?: boolean;
}

/** A vassal's service. Times are in seconds. */
export interface Vassalage {
  /** ID of the liege, or 0 if the vassal is free again. */
  liege: number;
  since: number;
  /** Time up to which the liege has collected the tribute. */
  collected: number;
  /** Coins that the liege has collected. Missing before the first time, and in data of older versions. */
  paid?: number;
}

export interface Report {
  id: number;
  /** What has happened, as a `DomainReportType`. */
  type: number;
  /** Time of the report, in milliseconds. */
  at: number;
  /** ID of the person whom the report is about. */
  other: number;
  isRead: boolean;
}

/** Data about the camp of a real player. Inhabitants have none. */
export interface Home {
  /** When the camp was opened to others, in seconds. */
  opened: number;
  /** Energy points at the time `at`, in milliseconds. */
  energy: { points: number; at: number };
  /** The player's barbecues, by size. */
  stakes: Record<number, OwnBarbecue>;
  /** Coins that former vassals have left. */
  coins: number;
  /** The newest last. */
  reports: Report[];
  lastReport: number;
  /** Time up to which the visits of inhabitants have been simulated, in milliseconds. */
  visitedUntil: number;
}

// Only changes in the camps are stored. Everything else is calculated from their owners and the time.
declare module "../shared_store" {
  interface SharedValues {
    /** By the vassal's ID. */
    bonds: Record<number, Vassalage>;
  }
  interface SharedCollections {
    /** Barbecues, by the ID of the camp's owner. */
    grills: Grill;
    /** Camps, by the ID of their owner. */
    homes: Home;
  }
}
