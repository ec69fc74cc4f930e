import type { BossPlayer } from "./boss_entries";
import GameDataWorldBoss from "./gamedata_worldboss";

export interface Runner {
  place: number;
  entry: BossPlayer;
}

/** Rows that are seen of it. */
const SEEN = 3;
/** Of them before the player, as long as there are any. */
const AHEAD = 1;

/** The ranking while the player fights: he climbs from nobody to where this fight takes him. */
export class BossRace {
  private readonly others: readonly BossPlayer[];
  private readonly own: BossPlayer;

  /** `rank` is where he stands behind all who are known; the list may end before him. */
  constructor(
    list: readonly BossPlayer[],
    private readonly rank: number,
  ) {
    this.own = { ...GameDataWorldBoss.getMyPlayerData() };
    this.others = list.filter(({ Uid }) => Uid !== this.own.Uid);
  }

  /** Who is near him with so much damage, the best first. */
  around(damage: number): Runner[] {
    const ahead = this.others.filter(({ BossDamage }) => BossDamage >= damage).length;
    const isListed = ahead < this.others.length;
    const place = isListed ? ahead + 1 : Math.max(ahead + 1, this.rank);
    const runners = this.others.map((entry, i) => ({ place: i < ahead ? i + 1 : i + 2, entry }));
    runners.splice(ahead, 0, { place, entry: { ...this.own, BossDamage: damage } });
    const first = Math.max(0, Math.min(ahead - AHEAD, runners.length - SEEN));
    return runners.slice(first, first + SEEN);
  }
}
