import { reportError } from "./scheduler";

// biome-ignore lint/suspicious/noExplicitAny: listeners take what their event carries
type Listener = (...args: any[]) => void;

interface Entry {
  listener: Listener;
  owner: unknown;
  once: boolean;
  isRemoved?: boolean;
}

/**
 * Calls listeners when events occur. A listener can have an owner, so that all listeners of an owner can be
 * removed at the same time.
 */
export class Emitter {
  private events: Map<string, Entry[]> | undefined;

  on(event: string, listener: Listener, owner?: unknown, once = false) {
    this.events ??= new Map();
    const entries = this.events.get(event);
    if (!entries) this.events.set(event, [{ listener, owner, once }]);
    else if (!entries.some((entry) => entry.listener === listener && entry.owner === owner))
      entries.push({ listener, owner, once });
  }

  once(event: string, listener: Listener, owner?: unknown) {
    this.on(event, listener, owner, true);
  }

  off(event: string, listener?: Listener, owner?: unknown) {
    this.removeListeners(
      event,
      (entry) => (!listener || entry.listener === listener) && (owner === undefined || entry.owner === owner),
    );
  }

  offOwner(owner: unknown) {
    if (!this.events) return;
    for (const event of [...this.events.keys()])
      this.removeListeners(event, (entry) => entry.owner === owner);
  }

  hasListeners(event: string) {
    return this.events?.has(event) ?? false;
  }

  emit(event: string, ...args: unknown[]) {
    const entries = this.events?.get(event);
    if (!entries) return;
    // Iterate without a copy. This is safe, because removing a listener replaces the list, and adding one
    // appends to it.
    const count = entries.length;
    for (let i = 0; i < count; i++) {
      const entry = entries[i];
      if (entry.isRemoved || (entry.owner as { isValid?: boolean } | undefined)?.isValid === false) continue;
      if (entry.once) this.removeListeners(event, (other) => other === entry);
      try {
        entry.listener.apply(entry.owner, args);
      } catch (error) {
        reportError(error);
      }
    }
  }

  clear() {
    for (const entries of this.events?.values() ?? []) for (const entry of entries) entry.isRemoved = true;
    this.events = undefined;
  }

  private removeListeners(event: string, matches: (entry: Entry) => boolean) {
    const entries = this.events?.get(event);
    if (!entries) return;
    const remainingEntries = entries.filter((entry) => {
      const isRemoved = matches(entry);
      if (isRemoved) entry.isRemoved = true;
      return !isRemoved;
    });
    if (remainingEntries.length > 0) this.events?.set(event, remainingEntries);
    else this.events?.delete(event);
  }
}
