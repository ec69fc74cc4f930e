/**
 * Reasons to refuse a request. The client, or the window that made the request, has a text for each except
 * `FightLost` and `NotServed`, which need none. Responses contain the names as `Msg`, so don't change them.
 */
export enum Code {
  Ok = 0,
  InvalidPlayer = 2,
  IllegalParameter = 3,
  ForbiddenWords = 11,
  Locked = 500,
  TooFewItems = 501,
  SoldOut = 502,
  NoSuchProperty = 1001,
  HighestLevel = 1002,
  GloopNotOwned = 1011,
  NoSuchQuest = 1050,
  AlreadyClaimed = 1051,
  QuestNotDone = 1052,
  BoxNotOpened = 1060,
  Wait = 1451,
  AdLimit = 1452,
  /** The client only shows a message in windows that have a text of their own for this code. */
  EventOver = 1613,
  /** The event, or its current run, ended just before the request. */
  JustEnded = 1614,
  NameTaken = 1761,
  HasGuild = 1762,
  NoGuild = 1763,
  TooEarlyToJoin = 1765,
  NotWantedInGuild = 1766,
  AlreadyApplied = 1767,
  GuildFull = 1768,
  NoSuchMember = 1769,
  AlreadySignedIn = 1771,
  NoSuchGuild = 1773,
  GuildNotChanged = 1774,
  PresidentMustStay = 1775,
  ChangedTooOften = 1781,
  PresidentIsHere = 1782,
  NoSuchRight = 1785,
  VicesFull = 1786,
  WillNotLead = 1787,
  WarSignUpClosed = 1981,
  LandClosed = 2001,
  TooTired = 2002,
  LandHasChanged = 2004,
  NoTribute = 2008,
  VassalsFull = 2009,
  AgainstYourself = 2012,
  HasLiege = 2013,
  WrongLiege = 2014,
  NoLiege = 2016,
  OpponentBusy = 2017,
  /** The player has lost the requested fight. The response contains the replay. */
  FightLost = 2019,
  /** The player already has a barbecue of this size. */
  SameBarbecue = 2021,
  NoBarbecue = 2023,
  BarbecueNotDone = 2027,
  NoBarbecueFound = 2029,
  SpunEnough = 2210,
  NothingToHit = 2301,
  /**
   * Shows nothing to the player. For requests that clients make by themselves and the server doesn't support
   * yet, and for those that were sent just before the client received an update.
   */
  NotServed = 9999,
}

/** Thrown by a handler that refuses a request. */
export class RequestError extends Error {
  constructor(readonly code: Code) {
    super(`request refused with code ${Code[code]}`);
  }
}

// Values from clients are only claims. These functions return valid values, and refuse all others.

/** Reads an ID or a count. Map keys arrive as strings. */
export function requireInteger(input: unknown): number {
  const value = typeof input === "string" && /^\d+$/.test(input) ? Number(input) : input;
  if (Number.isSafeInteger(value) && (value as number) >= 0) return value as number;
  throw new RequestError(Code.IllegalParameter);
}

export function requireText(value: unknown, maxLength = 200): string {
  if (typeof value === "string" && value.length <= maxLength) return value;
  throw new RequestError(Code.IllegalParameter);
}

/** Reads a list of IDs or counts. */
export function requireIntegers(value: unknown): number[] {
  if (Array.isArray(value)) return value.map(requireInteger);
  throw new RequestError(Code.IllegalParameter);
}

export function requireOneOf(allowed: readonly number[], input: unknown): number {
  const value = requireInteger(input);
  if (allowed.includes(value)) return value;
  throw new RequestError(Code.IllegalParameter);
}

/** Returns a table's row by the ID that the client sent. */
export function requireRow<Row>(table: { getOne(id: number): Row | undefined }, value: unknown): Row {
  const row = table.getOne(requireInteger(value));
  if (row) return row;
  throw new RequestError(Code.IllegalParameter);
}

/** Reads a comma-separated list of IDs. */
export function requireIdList(value: unknown): number[] {
  return requireText(value, 2000).split(",").filter(Boolean).map(requireInteger);
}
