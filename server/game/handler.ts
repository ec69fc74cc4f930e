import type { GamePlayer } from "#scripts/entity/game_player";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import type { RequestFields, ResponseInput } from "#scripts/protocol/message_fields";
import type { Bonus } from "./bonus";
import type { PlayerSummary } from "./inhabitants/player_summary";
import type { Player } from "./player";
import type { ListEntry, Players } from "./players";

type Info<Name extends MessageName> = (typeof ClientProtocols)[Name];

/**
 * Fields that a client sends. They have no types, because none can be trusted: see `requireInteger` and
 * `requireText`.
 */
export type UncheckedFields<Name extends MessageName> = {
  readonly [Field in keyof RequestFields<Info<Name>>]-?: unknown;
};

/**
 * Handles a message and returns the fields of the response; `Code` may be left out. To refuse a request, it
 * throws a `RequestError` before it has changed anything; updates that were due anyway are kept. After any
 * other error, all changes are undone. `values` are the fields as sent, for messages that are only a list.
 */
export type Handler<Name extends MessageName> = (
  player: Player,
  fields: UncheckedFields<Name>,
  values: readonly unknown[],
  // biome-ignore lint/suspicious/noConfusingVoidType: handlers without a response return nothing
) => ResponseInput<Info<Name>> | void;

/** A handler as called for a message whose name is only known at runtime. */
export type AnyHandler = (player: Player, fields: object, values: readonly unknown[]) => object | undefined;

export type Handlers = { readonly [Name in MessageName]?: Handler<Name> };

/** Exports of a feature's file. */
export interface Feature {
  readonly handlers?: Handlers;
  /** Returns bonuses from the player's possessions. Reads nothing but the record, like `updateDerivedData`. */
  bonuses?(record: GamePlayer): Bonus[];
  /** Returns bonuses that expire, or that depend on the bag, which changes all the time. */
  temporaryBonuses?(record: GamePlayer): Bonus[];
  /**
   * Updates values that are derived from the record alone. Runs before changes are sent, but only if it
   * depends on a part of the record that has changed: see `memoizeByRecord`.
   */
  updateDerivedData?(record: GamePlayer): void;
  /**
   * Updates values that also depend on the time, server state or other players. Runs after changes, and at
   * intervals.
   */
  settle?(player: Player): void;
  /**
   * Runs when a day has begun, or when a player returns after that. If they are online, `lastSeen` is already
   * today.
   */
  onNewDay?(player: Player): void;
  onNewWeek?(player: Player): void;
  /**
   * Returns the player's entries in lists, through which others find the player even while they aren't in
   * memory.
   */
  entries?(player: Player, summary: PlayerSummary): ListEntry[];
  /** Does background work, for at most about 50 ms per call. Called again and again. */
  prepare?(players: Players): void;
}
