/** The client has words for all but the last one. */
export enum Code {
  Ok = 0,
  InvalidPlayer = 2,
  IllegalParameter = 3,
  Locked = 500,
  TooFewItems = 501,
  NoSuchProperty = 1001,
  HighestLevel = 1002,
  GloopNotOwned = 1011,
  NoSuchQuest = 1050,
  AlreadyClaimed = 1051,
  QuestNotDone = 1052,
  BoxNotOpened = 1060,
  Wait = 1451,
  AdLimit = 1452,
  NoGuild = 1763,
  /** Clients ask for many things on their own: what nobody serves yet must not trouble the player. */
  NotServed = 9999,
}

/** Thrown by a handler that will not do what it was asked for. */
export class Refusal extends Error {
  constructor(readonly code: Code) {
    super(`refused with ${Code[code]}`);
  }
}

// What a client sends is a claim. These let through what can be one, and refuse the rest.

/** An id or a count; keys of maps travel as texts. */
export function whole(claim: unknown): number {
  const value = typeof claim === "string" && /^\d+$/.test(claim) ? Number(claim) : claim;
  if (Number.isSafeInteger(value) && (value as number) >= 0) return value as number;
  throw new Refusal(Code.IllegalParameter);
}

export function text(claim: unknown, longest = 200): string {
  if (typeof claim === "string" && claim.length <= longest) return claim;
  throw new Refusal(Code.IllegalParameter);
}

/** Ids joined by commas. */
export function idList(claim: unknown): number[] {
  return text(claim, 2000).split(",").filter(Boolean).map(whole);
}
