import { clock } from "#engine/clock";

/** Milliseconds for which all clients together are served before new ones are accepted. */
const TURN = 10;

/** Maximum milliseconds for accepting waiting clients, which the system hands over one at a time. */
const ARRIVALS = 10;

/** Milliseconds after which a long turn counts half. */
const HALF_FORGOTTEN = 3000;

/** Difference between the turn lengths of two queues, in milliseconds. */
const STEP = 0.5;

/** A client that is served in turns. */
export interface Customer {
  readonly longestTurn: LongestTurn;
  /** Whether there is anything to do for the client now. */
  readonly isWaiting: boolean;
  /** Does one step, as small as possible. */
  serve(): void;
}

/** A client's longest recent turn. */
export class LongestTurn {
  /** A new client starts with most of a turn used, so that it only goes before heavy users. */
  private longest = 0.7 * TURN;
  private at = clock.steady();

  /** Milliseconds. */
  get lately() {
    // Turns don't become longer when the clock is set back, as in tests.
    const since = Math.max(0, clock.steady() - this.at);
    return this.longest * 0.5 ** (since / HALF_FORGOTTEN);
  }

  note(milliseconds: number) {
    // A response may take longer than a turn, as after a login, which isn't the client's fault.
    const counted = Math.min(milliseconds, TURN);
    if (counted <= this.lately) return;
    this.longest = counted;
    this.at = clock.steady();
  }
}

/**
 * Decides which client is served next: first the one that has waited longest, then, for as long as that took,
 * those with the shortest turns. So nobody waits forever, and a client that asks for little hardly waits,
 * however much others ask for and however many connections they use.
 */
class Turns {
  /** Clients in order of arrival, each with its queue. One that has used up its turn moves to the end. */
  private readonly waiting = new Map<Customer, Set<Customer>>();
  /** By length of the clients' turns, shortest first. */
  private readonly queues = Array.from({ length: TURN / STEP + 1 }, () => new Set<Customer>());
  /** Milliseconds that are reserved for the clients with the shortest turns. */
  private owed = 0;
  private next?: NodeJS.Immediate;
  private hasArrived = false;

  add(customer: Customer) {
    if (!this.waiting.has(customer)) {
      const queue = this.queues[Math.ceil(customer.longestTurn.lately / STEP)];
      this.waiting.set(customer, queue.add(customer));
    }
    if (!this.next) this.serveAfterArrivals();
  }

  remove(customer: Customer) {
    this.waiting.get(customer)?.delete(customer);
    this.waiting.delete(customer);
  }

  /** Notes that a client was accepted, because more may be waiting behind it. */
  noteArrival() {
    this.hasArrived = true;
  }

  private serveAfterArrivals(end = clock.steady() + ARRIVALS) {
    this.hasArrived = false;
    this.next = setImmediate(() => {
      if (this.hasArrived && clock.steady() < end) return this.serveAfterArrivals(end);
      this.serveAll();
      this.next = undefined;
      if (this.waiting.size > 0) this.serveAfterArrivals();
    });
  }

  private serveAll() {
    const end = clock.steady() + TURN;
    while (this.waiting.size > 0 && clock.steady() < end) {
      const isOwed = this.owed > 0;
      const [customer] = (isOwed && this.queues.find(({ size }) => size > 0)) || this.waiting.keys();
      const begin = clock.steady();
      while (customer.isWaiting) {
        customer.serve();
        if (clock.steady() >= end) break;
      }
      const cost = clock.steady() - begin;
      this.owed = isOwed ? this.owed - cost : cost;
      customer.longestTurn.note(cost);
      // Not earlier: the client may have sent more in the meantime, and its queue depends on this turn.
      this.remove(customer);
      if (customer.isWaiting) this.add(customer);
    }
  }
}

/** Shared by all clients, whichever service they use. */
export const turns = new Turns();
