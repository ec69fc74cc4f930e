import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { pay } from "../bag";
import { pickByWeight } from "../chance";
import { seconds } from "../days";
import { oneOf } from "../refusal";
import { setting } from "../tables";

/* What all draws for tickets have in common. */

/** One draw, or ten at once. */
export const sizeOf = (claim: unknown) => oneOf([1, 10], claim);

/** How likely each quality is, one against the other. */
export type Odds = Readonly<Record<number, number>>;

export const qualityBy = (odds: Odds) =>
  pickByWeight(Object.keys(odds).map(Number), (quality) => odds[quality]);

/** Rows of settings: the ticket, and after how many hours a single draw is free again, if it ever is. */
export interface Fare {
  ticket: number;
  hours?: number;
}

/** `tickets` is what the draws cost that are not free. */
export function payForDraws(
  record: GamePlayer,
  draws: { NextFreeTime: number },
  count: number,
  { ticket, hours }: Fare,
  tickets = count,
) {
  if (hours && count === 1 && draws.NextFreeTime <= seconds())
    draws.NextFreeTime = seconds() + setting(hours) * TIME_ONE_HOUR_SEC;
  else pay(record, [{ itemId: setting(ticket), count: tickets }]);
}
