import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

/** An entry in a championship's ranking. Robots have negative IDs. */
export interface RunRankRow {
  /** 0-based. The rank is one more. */
  idx: number;
  Score: number;
  ID: number;
  Url: string;
  Name: string;
  roleId: number;
  serverId: number;
  robotId: number;
  gloopImg: string;
  headframe: number;
  wingGroupId: number;
  fashionId: number;
  seniorWingId: number;
  isSelf: boolean;
}

/** An entry as sent by the server: score, time of the score, player ID and appearance. */
export type RunRankEntry = readonly unknown[];

export function toRankRow(idx: number, entry: RunRankEntry): RunRankRow {
  const readNumber = (slot: number) => Number(entry[slot]) || 0;
  const readText = (slot: number) => String(entry[slot] ?? "");
  const ID = readNumber(2);
  return {
    idx,
    Score: readNumber(0),
    ID,
    Url: readText(3),
    Name: readText(4),
    roleId: readNumber(5),
    serverId: readNumber(6),
    robotId: readNumber(7),
    gloopImg: readText(8),
    headframe: readNumber(9),
    wingGroupId: readNumber(10),
    fashionId: readNumber(11),
    // Index 12 is the player's mount, which isn't needed here.
    seniorWingId: readNumber(13),
    isSelf: ID === GameDataPlayer.getGamePlayer().PlayerUid,
  };
}

/** Sorts entries by score, highest first. Ties go to the earlier score. */
export const compareScores = (a: RunRankEntry, b: RunRankEntry) =>
  Number(b[0]) - Number(a[0]) || Number(a[1]) - Number(b[1]);

/** Returns the ranking as it would be if the player had another score. */
export function applyScore(rows: readonly RunRankRow[], score: number): RunRankRow[] {
  const moved = rows.map((row) => (row.isSelf ? { ...row, Score: score } : row));
  const order = moved.sort((a, b) => b.Score - a.Score || a.idx - b.idx);
  return order.map((row, idx) => ({ ...row, idx }));
}
