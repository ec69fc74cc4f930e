import type { GamePlayer } from "#scripts/entity/game_player";
import { pay } from "../bag";
import { getNowInSeconds } from "../days";
import { Code, RequestError } from "../request_error";
import type { fightRounds } from "./arranged_fights";
import { checkEntry, getTicketId } from "./dungeons";

/**
 * Takes the ticket for a fight over several stages. This happens before the fight, so that players can't
 * repeat it until they like the result.
 */
export function enterRounds(record: GamePlayer, id: number) {
  checkEntry(record, id);
  if (!record.LineupMgr.get(id)?.GloopIds.get(0)) throw new RequestError(Code.IllegalParameter);
  pay(record, [{ itemId: getTicketId(id), count: 1 }]);
}

export function toRoundsResponse({ FightResult, FightInfo, rounds }: ReturnType<typeof fightRounds>) {
  const duration = rounds.reduce((sum, round) => sum + round.duration, 0);
  return { FightResult, FightInfo, FightEndTime: getNowInSeconds() + Math.ceil(duration / 1000) };
}
