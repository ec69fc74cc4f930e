import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import {
  CURRENT_HERO_POOL_ROW,
  DEFAULT_POOL_ROUNDS,
  POOL_ROUNDS_ROW,
} from "#scripts/game_data/rules/draw_rules";
import { findHeroBoard } from "#scripts/game_data/rules/hero_boards";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { give, pay, type Rewards } from "../bag";
import { isAutoOpened } from "../boxes";
import { getNowInSeconds, getTimeZone, parseDateSeconds } from "../days";
import type { Handlers } from "../handler";
import { advanceQuests } from "../quest_progress";
import { pickByWeight } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { HERO_DRAW_EVENT } from "./gloop_draws";
import { requireDrawCount } from "./ticket_draws";

const { HeroDrawData, HeroDrawProbData, SpecialStoreConfigData } = tables;

/** A player's own supply of the prizes on offer. Each draw takes one out. */
type Box = InstanceType<typeof GameEntity.GameGloopDraw>;
type Prize = TableRow<"HeroDrawProbData">;

const NEWCOMER_POOL_ID = 9999;

export const handlers: Handlers = {
  /** Sent before the player opens the current pool. Makes sure that the player has a supply of its prizes. */
  GloopDrawMainInfo({ record }) {
    const poolId = findPoolId(record);
    if (poolId) renewBox(record, poolId);
  },

  GloopDrawCard({ record }, { poolId, drawCnt }) {
    const id = requireInteger(poolId);
    const drawCount = requireDrawCount(drawCnt);
    const box = record.GameGloopDrawManager.get(id);
    if (id !== findPoolId(record)) throw new RequestError(Code.JustEnded);
    if (!box || isOver(box)) throw new RequestError(Code.Locked);
    // In the last round, charge only for the prizes that are left.
    const count =
      box.resetCount < getRoundCount() - 1 ? drawCount : Math.min(drawCount, countAllCopiesLeft(box));
    if (count === 0) throw new RequestError(Code.Locked);
    const [{ itemId, count: price }] = parseItems(HeroDrawData.getOne(box.CardPoolIndex)?.consume ?? "");
    pay(record, [{ itemId, count: price * count }]);
    advanceQuests(record, HERO_DRAW_EVENT, count);
    const drawn = Array.from({ length: count }, () => drawPrize(box));
    const contents = drawn.map((prize) => ({ prize, given: give(record, [prize]) }));
    return {
      ItemData: drawn.map((prize) => ({ [prize.itemId]: prize.count })),
      BoxData: contents.flatMap(({ prize, given }) =>
        isAutoOpened(prize.itemId) ? splitRewards(given) : [],
      ),
    };
  },
};

const getRoundCount = () => getSetting(POOL_ROUNDS_ROW) || DEFAULT_POOL_ROUNDS;
const splitRewards = (rewards: Rewards) => Object.entries(rewards).map(([id, count]) => ({ [id]: count }));

// Times

/**
 * Returns the player's current pool. New players have a pool of their own for some days, before the one that
 * the calendar determines.
 */
function findPoolId(record: GamePlayer) {
  const now = getNowInSeconds();
  const [start, end] = getNewcomerPeriod(record);
  if (start <= now && now < end) return isUnlocked(record, "NewHandHeroDraw") ? NEWCOMER_POOL_ID : undefined;
  const poolId = Number(SpecialStoreConfigData.getOne(CURRENT_HERO_POOL_ROW)?.activityid);
  const [opens, closes] = HeroDrawData.getOne(poolId)?.condition.map(parseDateSeconds) ?? [];
  return opens < now && now < closes && isUnlocked(record, "HeroDraw") ? poolId : undefined;
}

/**
 * Returns the start and end of the new players' pool, in seconds. It lasts for whole days, counted from the
 * account's first one.
 */
function getNewcomerPeriod({ timeManger }: GamePlayer) {
  const zone = getTimeZone() * TIME_ONE_HOUR_SEC;
  const firstDay = Math.floor((timeManger.CreateTime + zone) / TIME_ONE_DAY_SEC);
  const [from, to] = HeroDrawData.getOne(NEWCOMER_POOL_ID)?.condition.map(Number) ?? [1, 0];
  return [firstDay + from - 1, firstDay + to].map((day) => day * TIME_ONE_DAY_SEC - zone);
}

// Boards

/**
 * Returns the board on offer at a time, and its end. Boards are sets of prizes that follow one another, each
 * a row of `HeroDrawData`.
 */
const findBoard = (now: number) => findHeroBoard(HeroDrawData.getAll(), parseDateSeconds, now);

function isOver({ CardPoolIndex, LimitEndTime }: Box) {
  if (CardPoolIndex === NEWCOMER_POOL_ID) return false;
  // A supply that was stored by an older version of the server has no end time. It belongs to the first run
  // of its set of prizes.
  const [begin] = HeroDrawData.getOne(CardPoolIndex)?.condition ?? [];
  return getNowInSeconds() >= (LimitEndTime || (findBoard(parseDateSeconds(begin))?.end ?? 0));
}

/** Gives the player a full supply of the current prizes, unless they still have one. */
function renewBox({ GameGloopDrawManager: boxes }: GamePlayer, poolId: number) {
  const box = boxes.get(poolId);
  if (box && !isOver(box)) return;
  const { row, end } = findBoard(getNowInSeconds()) ?? {};
  const board =
    poolId === NEWCOMER_POOL_ID ? { CardPoolIndex: poolId } : { CardPoolIndex: row?.ID, LimitEndTime: end };
  boxes.add(poolId, Object.assign(new GameEntity.GameGloopDraw(), board));
}

// Prizes

const getPrizes = (box: Box) => HeroDrawProbData.getPoolData(box.CardPoolIndex) ?? [];
const countCopiesLeft = (box: Box, { ID, maxnum }: Prize) => maxnum - (box.RewardsIndex.get(ID) ?? 0);
const countAllCopiesLeft = (box: Box) =>
  getPrizes(box).reduce((sum, prize) => sum + countCopiesLeft(box, prize), 0);

/**
 * Draws a prize. Its weight is divided among its copies, so it drops with each copy that is drawn. A prize
 * with a `limit` comes at that draw at the latest.
 */
function drawPrize(box: Box): ItemCount {
  const prizes = getPrizes(box).filter((prize) => countCopiesLeft(box, prize) > 0);
  box.DrawCnt++;
  const guaranteed = prizes.find(({ limit }) => limit > 0 && box.DrawCnt >= limit);
  const getWeight = (prize: Prize) => (prize.weight * countCopiesLeft(box, prize)) / prize.maxnum;
  const prize = guaranteed ?? pickByWeight(prizes, getWeight);
  box.RewardsIndex.add(prize.ID, (box.RewardsIndex.get(prize.ID) ?? 0) + 1);
  if (countAllCopiesLeft(box) === 0) refill(box);
  return parseItems(prize.reward)[0];
}

/** Starts the next round with a full supply of prizes. After the last round, the supply stays empty. */
function refill(box: Box) {
  box.resetCount++;
  if (box.resetCount >= getRoundCount()) return;
  box.DrawCnt = 0;
  box.RewardsIndex.clear();
}
