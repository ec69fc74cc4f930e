import { scheduler } from "#engine/scheduler";
import type { FightInfo } from "#scripts/battle/definitions/fight_info";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { FightRounds } from "#scripts/protocol/message_fields";
import { FightManager } from "./fight_manager";

/** A gloop, as shown on the cards of a fight in rounds. */
export interface RoundGloop {
  id: number;
  noumenonId?: number;
  name?: string;
  quality?: string;
  lv?: number;
  star?: number;
}

type Report = readonly FightInfo[];

const ROUND_PAUSE_SECONDS = 0.5;

/** A fight in rounds, decided by the server. The rounds are shown one by one. */
export class RoundFight {
  private curRound = 0;
  private isShown = false;

  constructor(private readonly rounds: readonly Report[]) {}

  /** Shows the first round. Call `scheduleNextRound` after each round to show the next one. */
  begin(details: object) {
    this.curRound = 0;
    this.isShown = true;
    Notifier.trigger(GameEventType.ENTER_FIGHT_WITH_DATA, {
      ...details,
      FightInfo: this.rounds[0],
      curRound: 0,
      isBegin: true,
    });
  }

  /** Counts a finished round. Returns whether it was the last one. */
  endRound() {
    if (!this.isShown) return true;
    this.curRound += 1;
    return this.curRound >= this.rounds.length;
  }

  /** Shows the next round after a short pause, unless the fight was left. */
  scheduleNextRound() {
    scheduler.unschedule(this, this.showNextRound);
    if (FightManager.isInFighting) scheduler.once(this, this.showNextRound, ROUND_PAUSE_SECONDS);
  }

  /** Stops showing rounds. Otherwise, an abandoned fight would continue in the middle of the next one. */
  end() {
    this.isShown = false;
    scheduler.unschedule(this, this.showNextRound);
  }

  private showNextRound() {
    const { rounds, curRound } = this;
    if (!FightManager.isInFighting || !this.isShown || curRound >= rounds.length) return;
    const lastTag = curRound === rounds.length - 1;
    Notifier.trigger(GameEventType.ENTER_FIGHT_WITH_DATA, { FightInfo: rounds[curRound], curRound, lastTag });
  }
}

/**
 * Returns the rounds of a fight, or undefined if the request was refused. In the response, each round is a
 * list with its replay at index 2.
 */
export function parseRounds(info: FightRounds | undefined): RoundFight | undefined {
  const reports = Object.values(info ?? [])
    .map((round) => round?.[2])
    .filter((report) => report?.length > 0);
  return reports.length > 0 ? new RoundFight(reports) : undefined;
}
