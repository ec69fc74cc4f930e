import { type Image, type SentImage, toImage } from "#scripts/entity/container";
import { GameEntity } from "#scripts/entity/game_entity";
import type { CommonRankScore } from "#scripts/entity/rank_records";

/** Somebody in the arena's lists; robots have ids below 0. */
export type ArenaEntry = CommonRankScore;

/** The players of one group, as the server told them last. */
export interface ArenaGroup {
  CurrRanking: number;
  RankList: Map<number, ArenaEntry>;
}

/** Of two equal scores the earlier one ranks first. */
export const byScore = (a: ArenaEntry, b: ArenaEntry) =>
  Number(b.Score) - Number(a.Score) || Number(a.UpdateTs) - Number(b.UpdateTs);

/** The entries by player, in the order in which they came. */
export function readEntries(rankList: SentImage): Map<number, ArenaEntry> {
  const images = Object.entries(toImage(rankList));
  return new Map(
    images.map(([id, image]) => {
      const entry = new GameEntity.CommonRankScore();
      entry.MsgReadFromBuffer(image as Image);
      return [Number(id), entry];
    }),
  );
}
