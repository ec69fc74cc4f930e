import { GameEntity } from "#scripts/entity/game_entity";
import type { CommonRankScore } from "#scripts/entity/rank_records";
import { type SentSnapshot, type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";

/** An entry in the arena's lists. Robots have negative IDs. */
export type ArenaEntry = CommonRankScore;

/** The players of an arena group, as last sent by the server. */
export interface ArenaGroup {
  CurrRanking: number;
  RankList: Map<number, ArenaEntry>;
}

/** Sorts entries by score, highest first. Ties go to the earlier score. */
export const compareScores = (a: ArenaEntry, b: ArenaEntry) =>
  Number(b.Score) - Number(a.Score) || Number(a.UpdateTs) - Number(b.UpdateTs);

/** Decodes the entries, by player ID. They aren't sorted by rank. */
export function decodeEntries(rankList: SentSnapshot): Map<number, ArenaEntry> {
  const snapshots = Object.entries(toSnapshot(rankList));
  return new Map(
    snapshots.map(([id, snapshot]) => {
      const entry = new GameEntity.CommonRankScore();
      entry.MsgReadFromBuffer(snapshot as Snapshot);
      return [Number(id), entry];
    }),
  );
}
