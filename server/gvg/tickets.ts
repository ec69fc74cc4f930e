import { createHmac, randomBytes } from "node:crypto";
import type { Player } from "#server/game/player";

/** Path of the guild war's socket. */
export const BATTLE_PATH = "/gvg/";

/** Number of bytes in a ticket. Clients can store numbers of this size exactly. */
const TICKET_BYTES = 5;

const key = randomBytes(32);

/** Returns the number that proves a client's identity to the guild war, until the player's next login to the game. */
export const getTicket = ({ id, record }: Player) =>
  createHmac("sha256", key).update(`${id} ${record.Token}`).digest().readUIntBE(0, TICKET_BYTES);
