import type { Node } from "#engine/node";

/** Types from folders that can't be imported here. Each folder adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by those folders
export interface Payloads {}

/** Options for selecting a tab of the hall. */
export interface HallTabOptions {
  /** Whether to keep the tab as it is if it is already selected. The shop is then notified of the options. */
  checkIndex?: boolean;
  /** Data for the tab's view. The shop and the roster expect `pages`, the index of their page. */
  jumpData?: unknown;
  /** Whether to close the tab if it is selected, instead of selecting it. */
  close?: unknown;
  checkClose?: unknown;
  /** Triggered with `eventParam` once the tab is selected. */
  event?: string;
  eventParam?: unknown;
}

/** Icons of an item that fly across the screen. */
export interface ItemFlight {
  flyType: number;
  itemId: number;
  /** Number of icons. */
  itemNum: number;
  startWorldPosOrNode: { x: number; y: number } | Node;
  /**
   * Target of the icons. By default, they fly to where the screen shows the count of that item, or leave at
   * the top if the count isn't shown.
   */
  endWorldPos?: { x: number; y: number };
  /** Scale of the icons. Default: 1. */
  scale?: number;
}

/** A feature's report on whether it has a pop-up to show, after a login or on a new day. */
export interface PopUpOffer {
  /** Name of the pop-up. */
  type: string;
  show: boolean;
  /** Opens the pop-up when it is its turn. Returns false if there is nothing to show any more. */
  popCallback: () => boolean;
}

/**
 * Request to scroll a screen's list to the target of the tutorial's next step. `name` is the name of the
 * screen.
 */
export interface ScrollTarget {
  name?: string;
  index?: number;
  id?: number;
}

/** New value of a counter in the player's record. */
export interface CounterChange {
  key: string | number;
  new_value: unknown;
}

/** A completed purchase, and the items that the player has received. */
export interface Purchase {
  ProductId: string;
  /** Counts by item ID. */
  Items: Record<string, number>;
  rewards: { item: number; count: number }[];
  /** Shows the items to the player, or a message if there are none. A feature can replace it. */
  show: () => unknown;
}

/** The activity of a player in the guild war has changed. Both states are a `GVGState`. */
export interface GvgStateChange {
  pId: number;
  oldState: number;
  newState: number;
}
