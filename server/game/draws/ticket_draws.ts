import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { pay } from "../bag";
import { getNowInSeconds } from "../days";
import { pickByWeight } from "../random";
import { requireOneOf } from "../request_error";
import { getSetting } from "../tables";

/* Shared by all draws that cost tickets. */

/** Reads the number of draws: one or ten. */
export const requireDrawCount = (value: unknown) => requireOneOf([1, 10], value);

/** Weights by quality. */
export type Odds = Readonly<Record<number, number>>;

export const pickQuality = (odds: Odds) =>
  pickByWeight(Object.keys(odds).map(Number), (quality) => odds[quality]);

/**
 * Settings rows with the ticket, and with the hours until a single draw is free again. Without `hoursRow`, no
 * draw is free.
 */
export interface DrawSettings {
  ticketRow: number;
  hoursRow?: number;
}

/** Takes the given number of tickets, unless the draw is free. */
export function payForDraws(
  record: GamePlayer,
  draws: { NextFreeTime: number },
  count: number,
  { ticketRow, hoursRow }: DrawSettings,
  tickets = count,
) {
  if (hoursRow && count === 1 && draws.NextFreeTime <= getNowInSeconds())
    draws.NextFreeTime = getNowInSeconds() + getSetting(hoursRow) * TIME_ONE_HOUR_SEC;
  else pay(record, [{ itemId: getSetting(ticketRow), count: tickets }]);
}
