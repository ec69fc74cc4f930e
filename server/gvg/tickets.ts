import { randomInt } from "node:crypto";
import type { Player } from "#server/game/player";

/** Path of the guild war's socket. */
export const BATTLE_PATH = "/gvg/";

/** Tickets are whole numbers below this, which clients can store exactly. */
const MAX_TICKET = 2 ** 47;

/** Tickets with which clients prove their identity to the guild war, by player. */
const tickets = new WeakMap<Player, number>();

export function getTicket(player: Player) {
  const ticket = tickets.get(player) ?? randomInt(1, MAX_TICKET);
  tickets.set(player, ticket);
  return ticket;
}

/** Whether this is the player's ticket. Players who never requested one have none. */
export function hasTicket(player: Player, ticket: unknown) {
  const ownTicket = tickets.get(player);
  return ownTicket !== undefined && ownTicket === ticket;
}
