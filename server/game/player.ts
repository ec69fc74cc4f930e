import type { GameObject } from "#scripts/entity/game_object";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import type { WrittenFields } from "#scripts/protocol/message_fields";
import { writeAnswer } from "#server/answers";
import type { Players } from "./players";

/** What the services remember of a player and no client sees. Each feature declares its own lines. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface Notes {}

/** A player as the handlers meet one: change the record, and the client hears of it. */
export class Player {
  /** Where the player's client reaches these services: host and port. */
  host = "";
  /** A client is connected, and hears what is pushed. */
  isHere = false;
  /**
   * His message has brought him coins and some more of what quests count, and nothing else: a stage of the road that he
   * has won once more. He sends one a second.
   */
  hasOnlyCounted = false;
  private pushes: Uint8Array[] = [];

  constructor(
    readonly record: GamePlayer,
    readonly notes: Notes,
    /** Everybody, this one included. */
    readonly players: Players,
  ) {}

  get id() {
    return this.record.PlayerUid;
  }

  /** When his client was heard of last, in seconds. Services that ended badly know only on which day. */
  get lastSeen() {
    const { LastOfflineTime, LastLoginTime } = this.record.timeManger;
    return Math.max(LastOfflineTime, LastLoginTime);
  }

  /**
   * Sends a message that nobody asked for. It leaves behind the changes of the record. Whoever is away needs none: he
   * comes back to his record as it is then.
   */
  push<Name extends MessageName>(name: Name, fields: WrittenFields<(typeof ClientProtocols)[Name]>) {
    if (this.isHere) this.pushes.push(writeAnswer(name, fields, this.id));
  }

  takePushes() {
    const { pushes } = this;
    this.pushes = [];
    return pushes;
  }
}

/**
 * Lets the client hear a value again that did not change here: it has changed its own copy, in the hope that we
 * would follow.
 */
export function resend<Holder extends GameObject, Field extends keyof Holder>(holder: Holder, field: Field) {
  const value = holder[field];
  holder[field] = undefined as Holder[Field];
  holder[field] = value;
}
