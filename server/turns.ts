import { clock } from "#engine/clock";

/** Milliseconds for which clients are served, all of them together, before new ones are let in. */
const TURN = 10;

/** Milliseconds for which those may come in who stand before the door: one at a time, as the system lets them. */
const ARRIVALS = 10;

/** Milliseconds after which a long turn counts for half as long. */
const HALF_FORGOTTEN = 3000;

/** Milliseconds between the turns of two queues. */
const STEP = 0.5;

/** Somebody who is served in turns. */
export interface Customer {
  readonly longestTurn: LongestTurn;
  /** Whether there is something to do for him now. */
  readonly isWaiting: boolean;
  /** Does one thing, as small as can be. */
  serve(): void;
}

/** The longest turn that somebody has had lately. */
export class LongestTurn {
  /** As if he had had most of one: he goes before those who ask for much all the time, and before nobody else. */
  private longest = 0.7 * TURN;
  private at = clock.steady();

  /** Milliseconds. */
  get lately() {
    // Whoever sets the clock back, as tests do, makes no turn longer.
    const since = Math.max(0, clock.steady() - this.at);
    return this.longest * 0.5 ** (since / HALF_FORGOTTEN);
  }

  note(milliseconds: number) {
    // Nobody can help it when one answer takes longer than a turn, as those to a login do.
    const counted = Math.min(milliseconds, TURN);
    if (counted <= this.lately) return;
    this.longest = counted;
    this.at = clock.steady();
  }
}

/**
 * Who is served next: whoever has waited for longest, and then, for as long as that took, those whose turns are the
 * shortest. So nobody waits for ever, and whoever asks for little hardly waits at all, however many others ask for much,
 * and through however many connections.
 */
class Turns {
  /** In the order in which they came, with the queue that each stands in. Whoever has used up a turn goes to the end. */
  private readonly waiting = new Map<Customer, Set<Customer>>();
  /** By the length of their turns, the shortest first. */
  private readonly queues = Array.from({ length: TURN / STEP + 1 }, () => new Set<Customer>());
  /** Milliseconds that belong to those whose turns are the shortest. */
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

  /** Somebody has come in, and more may stand behind him. */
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
      // Only now: he may have asked for more meanwhile, and his queue hangs on this turn.
      this.remove(customer);
      if (customer.isWaiting) this.add(customer);
    }
  }
}

/** Of all who talk to the services, whichever it is. */
export const turns = new Turns();
