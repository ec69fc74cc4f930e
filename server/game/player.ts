import type { GameObject } from "#scripts/entity/game_object";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import { writeResponse } from "#server/write_response";
import type { Players } from "./players";

/** Server-side data about a player that no client sees. Each feature declares its own fields. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface ServerState {}

/** A player, as passed to the handlers. Changes to the record are sent to the client. */
export class Player {
  /** Host and port under which the player's client reaches the server. */
  host = "";
  /** Whether a client is connected, and receives pushes. */
  isOnline = false;
  /** Whether the client still has to send `AfterLogin`. Purchases are only reported to it after that. */
  isLoggingIn = false;
  /**
   * Whether the player's last message has only added coins and quest progress, as when a main line stage is
   * won again. The client sends one of these per second.
   */
  hasOnlyIncome = false;
  private pushes: Uint8Array[] = [];

  constructor(
    readonly record: GamePlayer,
    readonly serverState: ServerState,
    /** All players, including this one. */
    readonly players: Players,
  ) {}

  get id() {
    return this.record.PlayerUid;
  }

  /** When the client was last online, in seconds. After a crash of the server, only the day is right. */
  get lastSeen() {
    const { LastOfflineTime, LastLoginTime } = this.record.timeManger;
    return Math.max(LastOfflineTime, LastLoginTime);
  }

  /**
   * Sends a message that the client didn't request, after the changes in the record. Players who are away
   * don't need it, because they get the current record when they come back.
   */
  push<Name extends MessageName>(name: Name, fields: ResponseInput<(typeof ClientProtocols)[Name]>) {
    if (this.isOnline) this.pushes.push(writeResponse(name, fields, this.id));
  }

  takePushes() {
    const { pushes } = this;
    this.pushes = [];
    return pushes;
  }
}

/** Sends a value again that hasn't changed here, because the client has changed its own copy. */
export function resend<Holder extends GameObject, Field extends keyof Holder>(holder: Holder, field: Field) {
  const value = holder[field];
  holder[field] = undefined as Holder[Field];
  holder[field] = value;
}
