/**
 * Lines of the board: rows, columns and both diagonals. Cells are numbered from 1, starting at the top left.
 */
export const BingoAllList: readonly (readonly number[])[] = [
  [1, 2, 3, 4, 5],
  [6, 7, 8, 9, 10],
  [11, 12, 13, 14, 15],
  [16, 17, 18, 19, 20],
  [21, 22, 23, 24, 25],
  [1, 6, 11, 16, 21],
  [2, 7, 12, 17, 22],
  [3, 8, 13, 18, 23],
  [4, 9, 14, 19, 24],
  [5, 10, 15, 20, 25],
  [1, 7, 13, 19, 25],
  [5, 9, 13, 17, 21],
];

/** What a reward in the table is for. */
export enum BingoRewardType {
  /** A number of complete lines. */
  progressReward = 1,
  /** A complete line. */
  circleReward = 2,
  /** Each number that is called. */
  gridReward = 3,
}
