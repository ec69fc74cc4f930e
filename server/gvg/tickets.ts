import { randomInt } from "node:crypto";
import type { Player } from "#server/game/player";

/** Path of the guild war's socket. */
export const BATTLE_PATH = "/gvg/";

/** Tickets are whole numbers below this, which clients can store exactly. */
const TICKET_LIMIT = 2 ** 47;

/** Tickets by player. They are the only proof of identity that is needed. */
const tickets = new WeakMap<Player, number>();

export function getTicket(player: Player) {
  const ticket = tickets.get(player) ?? randomInt(1, TICKET_LIMIT);
  tickets.set(player, ticket);
  return ticket;
}

/** Whether this is the player's ticket. Players who never requested one have none. */
export function isTicketOf(player: Player, ticket: unknown) {
  const ownTicket = tickets.get(player);
  return ownTicket !== undefined && ownTicket === ticket;
}
