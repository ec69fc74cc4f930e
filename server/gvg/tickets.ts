import { randomInt } from "node:crypto";
import type { Player } from "#server/game/player";

/** Where the battle server listens. */
export const BATTLE_PATH = "/gvg/";

/** Whole and exact in a client's numbers. */
const TICKETS = 2 ** 47;

/** By player: whoever shows his needs no other proof. */
const tickets = new WeakMap<Player, number>();

export function ticketFor(player: Player) {
  const ticket = tickets.get(player) ?? randomInt(1, TICKETS);
  tickets.set(player, ticket);
  return ticket;
}

/** Who has never asked for one has none to show. */
export function isTicketOf(player: Player, ticket: unknown) {
  const own = tickets.get(player);
  return own !== undefined && own === ticket;
}
