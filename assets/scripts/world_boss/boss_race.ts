import type { BossPlayer } from "./boss_entries";
import GameDataWorldBoss from "./gamedata_worldboss";

export interface Runner {
  rank: number;
  entry: BossPlayer;
}

const VISIBLE_ROWS = 3;
/** Number of rows above the player's own, except near the ends of the ranking. */
const ROWS_AHEAD = 1;

/** The ranking during a fight, in which the player climbs with the damage dealt. */
export class BossRace {
  private readonly others: readonly BossPlayer[];
  private readonly ownEntry: BossPlayer;

  /** `rank` is the player's rank after the fight. The list may not reach that far. */
  constructor(
    ranking: readonly BossPlayer[],
    private readonly rank: number,
  ) {
    this.ownEntry = { ...GameDataWorldBoss.getMyPlayerData() };
    this.others = ranking.filter(({ Uid }) => Uid !== this.ownEntry.Uid);
  }

  /** Players around the player's rank after this much damage, best first. */
  getRunnersAround(damage: number): Runner[] {
    const ahead = this.others.filter(({ BossDamage }) => BossDamage >= damage).length;
    const isListed = ahead < this.others.length;
    const rank = isListed ? ahead + 1 : Math.max(ahead + 1, this.rank);
    const runners = this.others.map((entry, i) => ({ rank: i < ahead ? i + 1 : i + 2, entry }));
    runners.splice(ahead, 0, { rank, entry: { ...this.ownEntry, BossDamage: damage } });
    const first = Math.max(0, Math.min(ahead - ROWS_AHEAD, runners.length - VISIBLE_ROWS));
    return runners.slice(first, first + VISIBLE_ROWS);
  }
}
