import { clock } from "#engine/clock";

/** Milliseconds for which all clients together are served before new ones are accepted. */
const SERVICE_MS = 10;

/** Maximum milliseconds for accepting waiting clients, which the system hands over one at a time. */
const MAX_ACCEPT_MS = 10;

/** Half-life of a client's longest turn, in milliseconds. */
const HALF_LIFE_MS = 3000;

/** Each queue holds the clients whose longest turn is within a range of this many milliseconds. */
const QUEUE_RANGE_MS = 0.5;

/** A client that is served in turns. */
export interface ScheduledClient {
  readonly longestTurn: LongestTurn;
  /** Whether there is anything to do for the client now. */
  readonly isWaiting: boolean;
  /** Does one step, as small as possible. */
  runStep(): void;
}

/** Measures a client's longest recent turn, which decides how soon the client is served. */
export class LongestTurn {
  /** A new client starts with most of a turn used, so that it only goes before heavy users. */
  private longestMs = 0.7 * SERVICE_MS;
  private updatedAt = clock.steady();

  /** Length of the client's longest recent turn, in milliseconds. It decays over time. */
  get currentMs() {
    // Don't let the elapsed time be negative. Otherwise the turn would become longer when the clock is set
    // back, as in tests.
    const elapsedMs = Math.max(0, clock.steady() - this.updatedAt);
    return this.longestMs * 0.5 ** (elapsedMs / HALF_LIFE_MS);
  }

  addTurn(milliseconds: number) {
    // Count at most one full turn. A response may take longer, as after a login, which isn't the client's
    // fault.
    const counted = Math.min(milliseconds, SERVICE_MS);
    if (counted <= this.currentMs) return;
    this.longestMs = counted;
    this.updatedAt = clock.steady();
  }
}

/**
 * Decides which client is served next. Half of the time goes to the client that has waited longest, the other
 * half to those whose recent requests took the least time. So no client waits forever, and one that needs
 * little time hardly waits, no matter how much others need and how many connections they use.
 */
class FairScheduler {
  /** Clients in order of arrival, each with its queue. One that has used up its turn moves to the end. */
  private readonly queueByClient = new Map<ScheduledClient, Set<ScheduledClient>>();
  /** Queues of waiting clients by the length of their turns, shortest first. */
  private readonly queues = Array.from(
    { length: SERVICE_MS / QUEUE_RANGE_MS + 1 },
    () => new Set<ScheduledClient>(),
  );
  /** Milliseconds that are reserved for the clients with the shortest turns. */
  private reservedMs = 0;
  private nextRun?: NodeJS.Immediate;
  private hasArrived = false;

  add(client: ScheduledClient) {
    if (!this.queueByClient.has(client)) {
      const queue = this.queues[Math.ceil(client.longestTurn.currentMs / QUEUE_RANGE_MS)];
      this.queueByClient.set(client, queue.add(client));
    }
    if (!this.nextRun) this.serveAfterArrivals();
  }

  remove(client: ScheduledClient) {
    this.queueByClient.get(client)?.delete(client);
    this.queueByClient.delete(client);
  }

  /** Notes that a client was accepted, because more may be waiting behind it. */
  noteArrival() {
    this.hasArrived = true;
  }

  private serveAfterArrivals(end = clock.steady() + MAX_ACCEPT_MS) {
    this.hasArrived = false;
    this.nextRun = setImmediate(() => {
      if (this.hasArrived && clock.steady() < end) return this.serveAfterArrivals(end);
      this.serveAll();
      this.nextRun = undefined;
      if (this.queueByClient.size > 0) this.serveAfterArrivals();
    });
  }

  private serveAll() {
    const end = clock.steady() + SERVICE_MS;
    while (this.queueByClient.size > 0 && clock.steady() < end) {
      const hasReservedTime = this.reservedMs > 0;
      const [client] =
        (hasReservedTime && this.queues.find(({ size }) => size > 0)) || this.queueByClient.keys();
      const begin = clock.steady();
      while (client.isWaiting) {
        client.runStep();
        if (clock.steady() >= end) break;
      }
      const cost = clock.steady() - begin;
      this.reservedMs = hasReservedTime ? this.reservedMs - cost : cost;
      client.longestTurn.addTurn(cost);
      // Add the client again only now: it may have sent more in the meantime, and its queue depends on this
      // turn.
      this.remove(client);
      if (client.isWaiting) this.add(client);
    }
  }
}

/** Shared by all clients of all services. */
export const fairScheduler = new FairScheduler();
