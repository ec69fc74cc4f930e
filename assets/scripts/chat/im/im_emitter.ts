type Listener = (...details: never[]) => void;

/** Calls listeners in the order in which they were added. */
export class Emitter {
  private readonly listeners = new Map<string, Set<Listener>>();

  on(event: string, listener: Listener) {
    const existing = this.listeners.get(event);
    if (existing) existing.add(listener);
    else this.listeners.set(event, new Set([listener]));
  }

  off(event: string, listener: Listener) {
    this.listeners.get(event)?.delete(listener);
  }

  emit(event: string, ...details: unknown[]) {
    for (const listener of [...(this.listeners.get(event) ?? [])]) listener(...(details as never[]));
  }
}

export const IMEventKeys = { Reconnect: "Reconnect" } as const;

/** State of a reconnection. */
export enum emIMEventState {
  Start = 0,
  Success = 1,
  Fail = 2,
}

/** Events that concern the whole chat, such as a reconnection. */
export const IMEvent = new Emitter();
