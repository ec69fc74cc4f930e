import type { Node } from "#engine/node";

/** How a tab of the hall is to be selected. */
export interface HallTabOptions {
  /** A tab that is selected already stays as it is; the shop is then told of the options. */
  checkIndex?: boolean;
  /** For the tab's view. The shop and the roster take `pages`, the index of their page. */
  jumpData?: unknown;
  close?: unknown;
  checkClose?: unknown;
  /** Raised with `eventParam` once the tab is selected. */
  event?: string;
  eventParam?: unknown;
}

/** Icons of an item that fly over the screen. */
export interface ItemFlight {
  flyType: number;
  itemId: number;
  /** How many icons fly. */
  itemNum: number;
  startWorldPosOrNode: { x: number; y: number } | Node;
  /** Without it they fly to where the screen counts that item. */
  endWorldPos?: { x: number; y: number };
  /** Of the icons; 1 when left out. */
  scale?: number;
}

/** A feature's answer to the question who wants to pop up. */
export interface PopUpOffer {
  /** The pop-up's name. */
  type: string;
  show: boolean;
  /** Answers false when there is nothing to show any more by the time its turn comes. */
  popCallback: () => boolean;
}

/** A list of this name is to show the entry of the guide's next step. */
export interface ScrollTarget {
  name?: string;
  index?: number;
  id?: number;
}

export interface CounterChange {
  key: string | number;
  new_value: unknown;
}

export interface Purchase {
  ProductId: string;
  /** Counts by item id. */
  Items: Record<string, number>;
  rewards: { item: number; count: number }[];
  /** Lets the player see them. A seller with a manner of his own puts it in place of the usual window. */
  show: () => unknown;
}

/** A player of the guild war does something else now; each state is a `GVGState`. */
export interface StateChange {
  pId: number;
  oldState: number;
  newState: number;
}
