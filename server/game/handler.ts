import type { GamePlayer } from "#scripts/entity/game_player";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import type { RequestFields, WrittenFields } from "#scripts/protocol/message_fields";
import type { Bonus } from "./bonus";
import type { Face } from "./inhabitants/faces";
import type { Player } from "./player";
import type { ListEntry, Players } from "./players";

type Info<Name extends MessageName> = (typeof ClientProtocols)[Name];

/** Nothing that a client sends is to be trusted, so its fields have no types: see `whole` and `text`. */
export type Claims<Name extends MessageName> = {
  readonly [Field in keyof RequestFields<Info<Name>>]-?: unknown;
};

/**
 * Does what a message asks for and gives the fields of the answer; `Code` may be left out. Refuses by throwing a
 * `Refusal`, before anything has changed but what is due anyway: that stays. After any other error nothing does. `values`
 * is what travelled, for messages that are no more than a list.
 */
export type Handler<Name extends MessageName> = (
  player: Player,
  claims: Claims<Name>,
  values: readonly unknown[],
  // biome-ignore lint/suspicious/noConfusingVoidType: a handler without an answer returns nothing
) => WrittenFields<Info<Name>> | void;

/** For whoever has only a message's name. */
export type AnyHandler = (player: Player, claims: object, values: readonly unknown[]) => object | undefined;

export type Handlers = { readonly [Name in MessageName]?: Handler<Name> };

/** What a feature's file may export. */
export interface Feature {
  readonly handlers?: Handlers;
  /** What the player's possessions add to the properties. Reads nothing but the record, as `derive`. */
  bonuses?(record: GamePlayer): Bonus[];
  /** The same for what runs out with time, or hangs on the bag, in which something changes all the time. */
  passingBonuses?(record: GamePlayer): Bonus[];
  /**
   * Brings up to date what follows from the record alone. Runs before changes leave, but only when a part of the record
   * has changed that it read the last time: see `follow`.
   */
  derive?(record: GamePlayer): void;
  /** The same for what hangs on the time, on notes or on others, too. Runs when something has changed, and now and then. */
  settle?(player: Player): void;
  /** A day has begun, or the player came back after one had. `lastSeen` is of today by then. */
  newDay?(player: Player): void;
  newWeek?(player: Player): void;
  /** In which lists the player stands now, so that he is found there while nobody has him in memory. */
  entries?(player: Player, face: Face): ListEntry[];
  /** Works ahead while nobody waits for it, some 50 ms at most. Called again and again. */
  prepare?(players: Players): void;
}
