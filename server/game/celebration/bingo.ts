import type { GamePlayer } from "#scripts/entity/game_player";
import { BingoAllList, BingoRewardType } from "#scripts/game_data/rules/bingo";
import { CLAIMED } from "#scripts/game_data/rules/claims";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import { countItem, give, pay } from "../bag";
import { applyChoice } from "../boxes";
import { requireDrawCount } from "../draws/ticket_draws";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { pickRandom } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { mailUnclaimedRewards } from "../unclaimed_rewards";
import { findRunningPart, requireRunningPart, updatePartRun } from "./celebration";

const PART_NAME = "Bingo";
/** Maximum number of plays until one lights a new number. */
const MAX_PLAYS_WITHOUT_NUMBER = 8;

/** State of a box that can be claimed. Players get boxes for certain numbers of full lines. */
const CLAIMABLE_STATE = 0;

const NUMBERS = [...new Set(BingoAllList.flat())];

declare module "../player" {
  interface ServerState {
    /** Start of the run that the board belongs to, in seconds. */
    bingoRun?: number;
  }
}

type Board = GamePlayer["ActivityManager"]["BingoActManager"];

const getBoard = ({ record }: Player) => record.ActivityManager.BingoActManager;

const getRewards = ({ Version }: Board, type: BingoRewardType) =>
  tables.BingoRewardConfigData.getRewardsByVersionType(Version, type) ?? [];

export function settle(player: Player) {
  const board = getBoard(player);
  updatePartRun(player, PART_NAME, {
    edition: player.serverState.bingoRun ?? 0,
    collect: () => claimBoxes(board),
    begin(run) {
      player.serverState.bingoRun = run;
      board.Version = findRunningPart(player.record, PART_NAME)?.part.Version ?? 0;
      clearBoard(board);
    },
  });
}

/** Marks the claimable boxes as claimed, and returns their contents. */
function claimBoxes(board: Board): ItemCount[] {
  const boxes = board.LineProgressRewardRecords;
  return getRewards(board, BingoRewardType.progressReward).flatMap(({ TypeParam, Content }) => {
    if (boxes.get(TypeParam) !== CLAIMABLE_STATE) return [];
    boxes.add(TypeParam, CLAIMED);
    return parseItems(Content);
  });
}

function clearBoard({ GridRecords, LineRecords, LineProgressRewardRecords }: Board) {
  for (const map of [GridRecords, LineRecords, LineProgressRewardRecords]) map.clear();
}

const isFull = ({ GridRecords }: Board) => GridRecords.keys().length === NUMBERS.length;

/**
 * Draws a number that isn't in `calledNumbers`, and lights it on the board. At least one in
 * `MAX_PLAYS_WITHOUT_NUMBER` plays lights a new number.
 */
function callNumber(board: Board, calledNumbers: readonly number[]) {
  board.NewGridNeedPlayCount = MAX_PLAYS_WITHOUT_NUMBER;
  board.NewGridPlayCount++;
  const darkNumbers = NUMBERS.filter((number) => !board.GridRecords.get(number));
  const uncalledNumbers = NUMBERS.filter((number) => !calledNumbers.includes(number));
  const number = pickRandom(
    board.NewGridPlayCount >= MAX_PLAYS_WITHOUT_NUMBER ? darkNumbers : uncalledNumbers,
  );
  if (darkNumbers.includes(number)) board.NewGridPlayCount = 0;
  board.GridRecords.add(number, 1);
  return number;
}

/**
 * Marks newly completed lines, and makes the boxes claimable for which there are now enough lines. Returns
 * the new lines.
 */
function fillLines(board: Board) {
  const isNew = (line: readonly number[], i: number) =>
    !board.LineRecords.get(i + 1) && line.every((number) => board.GridRecords.get(number));
  const newLines = BingoAllList.flatMap((line, i) => (isNew(line, i) ? i + 1 : []));
  for (const line of newLines) board.LineRecords.add(line, 1);
  const count = board.LineRecords.keys().length;
  const boxes = board.LineProgressRewardRecords;
  for (const { TypeParam } of getRewards(board, BingoRewardType.progressReward))
    if (TypeParam <= count && boxes.get(TypeParam) === undefined) boxes.add(TypeParam, CLAIMABLE_STATE);
  return newLines;
}

export const handlers: Handlers = {
  /** Returns nothing, because the record already has everything that the client needs. */
  ActBingoInfo({ record }) {
    requireRunningPart(record, PART_NAME);
  },

  /**
   * Plays one chip or ten. Replaces a full board with a new one first. Chips that aren't needed to fill the
   * board aren't used up.
   */
  ActBingoPlay(player, { PlayCount }) {
    const { record } = player;
    const board = getBoard(player);
    const chipId = requireRunningPart(record, PART_NAME).part.itemID;
    const plays = requireDrawCount(PlayCount);
    if (countItem(record, chipId) < plays) throw new RequestError(Code.TooFewItems);
    if (isFull(board)) {
      mailUnclaimedRewards(player, claimBoxes(board));
      clearBoard(board);
    }
    const GridIds: number[] = [];
    while (GridIds.length < plays && !isFull(board)) GridIds.push(callNumber(board, GridIds));
    pay(record, [{ itemId: chipId, count: GridIds.length }]);

    const LineIds = fillLines(board);
    const prizes = getRewards(board, BingoRewardType.gridReward);
    const wonPrizes = prizes.length > 0 ? GridIds.map(() => pickRandom(prizes)) : [];
    const lineRewards = getRewards(board, BingoRewardType.circleReward);
    const newLineRewards = lineRewards.filter(({ TypeParam }) => LineIds.includes(TypeParam));
    const giveRewards = (rows: typeof lineRewards) =>
      give(
        record,
        rows.flatMap(({ Content }) => parseItems(Content)),
      );
    return {
      GridIds,
      LineIds,
      GridRewards: giveRewards(wonPrizes),
      LineRewards: giveRewards(newLineRewards),
    };
  },

  ActBingoGetProgressReward(player, { LineProgress, SelectItemId }) {
    const { record } = player;
    requireRunningPart(record, PART_NAME);
    const board = getBoard(player);
    const lineCount = requireInteger(LineProgress);
    const box = getRewards(board, BingoRewardType.progressReward).find(
      ({ TypeParam }) => TypeParam === lineCount,
    );
    const state = board.LineProgressRewardRecords.get(lineCount);
    if (!box || state === undefined) throw new RequestError(Code.QuestNotDone);
    if (state !== CLAIMABLE_STATE) throw new RequestError(Code.AlreadyClaimed);
    const items = applyChoice(record, box.Content, requireInteger(SelectItemId ?? 0));
    board.LineProgressRewardRecords.add(lineCount, CLAIMED);
    return { Rewards: give(record, items) };
  },
};
