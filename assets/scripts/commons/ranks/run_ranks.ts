import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

/** Somebody in the championship's list; robots have ids below 0. */
export interface RunRankRow {
  /** From 0; the rank is one more. */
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

/** As it travels: score, time of the score, player and what he looks like. */
export type RunRankEntry = readonly unknown[];

export function readRow(idx: number, entry: RunRankEntry): RunRankRow {
  const number = (slot: number) => Number(entry[slot]) || 0;
  const text = (slot: number) => String(entry[slot] ?? "");
  const ID = number(2);
  return {
    idx,
    Score: number(0),
    ID,
    Url: text(3),
    Name: text(4),
    roleId: number(5),
    serverId: number(6),
    robotId: number(7),
    gloopImg: text(8),
    headframe: number(9),
    wingGroupId: number(10),
    fashionId: number(11),
    // Before it comes the mount that the player rides.
    seniorWingId: number(13),
    isSelf: ID === GameDataPlayer.getGamePlayer().PlayerUid,
  };
}

/** Of two equal scores the earlier one ranks first. */
export const byScore = (a: RunRankEntry, b: RunRankEntry) =>
  Number(b[0]) - Number(a[0]) || Number(a[1]) - Number(b[1]);

/** The list as it would be with the player at another score. */
export function withScore(rows: readonly RunRankRow[], score: number): RunRankRow[] {
  const moved = rows.map((row) => (row.isSelf ? { ...row, Score: score } : row));
  const order = moved.sort((a, b) => b.Score - a.Score || a.idx - b.idx);
  return order.map((row, idx) => ({ ...row, idx }));
}
