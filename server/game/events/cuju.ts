import type { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getCujuSettings, parseGrandPrize } from "#scripts/game_data/rules/cuju_rules";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import { give, pay } from "../bag";
import type { Handlers } from "../handler";
import { GEM_ID } from "../items";
import type { Player } from "../player";
import { pickRandom, rollInteger } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { updateEventRun } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";
import { isRunningFor } from "./event_times";

type Progress = GamePlayer["CujuActManager"];
/** A level of the event: 16 doors, one of which hides the grand prize. */
type Tier = InstanceType<typeof GameEntity.CujuLevelData>;

/** Row of `ActivityConfigData` with the event. */
const EVENT_ROW = 5;
const UNLOCK_KEY = "Cujv";

/** State of a door that wasn't opened. */
const CLOSED_STATE = 0;
/** State of an open door with a small prize. */
const OPEN_STATE = 1;
/** State of the open door with the grand prize. */
const GRAND_PRIZE = 2;
const DOOR_COUNT = 16;

/** Prizes behind all doors but one. */
const smallPrizes: readonly ItemCount[] = [
  { itemId: GEM_ID, count: 60 },
  { itemId: 11012001, count: 8 },
  { itemId: 11014002, count: 3 },
  { itemId: 11070001, count: 12 },
  { itemId: 11022009, count: 3 },
];
/** Number of doors per tier for each small prize. */
const DOORS_PER_PRIZE = (DOOR_COUNT - 1) / smallPrizes.length;

const { cost, maxLevel } = getCujuSettings(EVENT_ROW, tables.ActivityVariableConfigData);
const milestones = Object.values(tables.CujvProcessbarConfigData.getAll());
const pools = Object.values(tables.CujvBigRewardContentConfigData.getAll());

export function settle(player: Player) {
  const { record } = player;
  const row = tables.ActivityConfigData.getOne(EVENT_ROW);
  if (!row || !isUnlocked(record, UNLOCK_KEY)) return;
  const progress = record.CujuActManager;
  updateEventRun(player, row, {
    edition: progress.Version,
    collect: () => takeMilestones(progress),
    begin(edition) {
      progress.Version = edition;
      progress.ConsumeItemCnt = 0;
      progress.ProgressAwardNum = 0;
      for (const map of [progress.SuperRewardChooseCnt, progress.EveryLevelData]) map.clear();
      enterTier(progress, 1);
    },
  });
}

function enterTier(progress: Progress, level: number) {
  const tier = { Level: level, SuperRewardAppearCnt: rollInteger(1, DOOR_COUNT) };
  const { Grids } = progress.EveryLevelData.getOrCreate(level, tier);
  for (let door = 1; door <= DOOR_COUNT; door++) Grids.add(door, CLOSED_STATE);
  progress.Level = level;
}

/** Claims the milestones that the used tickets have reached, at most `limit` of them. */
function takeMilestones(progress: Progress, limit = milestones.length): ItemCount[] {
  const { ProgressAwardNum: claimed, ConsumeItemCnt: used } = progress;
  const reached = milestones.filter(({ count }) => claimed < count && count <= used).slice(0, limit);
  progress.ProgressAwardNum = reached.at(-1)?.count ?? claimed;
  return reached.flatMap(({ reward }) => parseItems(reward));
}

function requireTier(record: GamePlayer): { progress: Progress; tier: Tier } {
  const progress = record.CujuActManager;
  const tier = progress.EveryLevelData.get(progress.Level);
  if (!tier || !isRunningFor(record, tables.ActivityConfigData.getOne(EVENT_ROW)))
    throw new RequestError(Code.JustEnded);
  return { progress, tier };
}

const isWon = ({ Grids }: Tier) => Grids.has(GRAND_PRIZE);

/** Returns the prizes of the tier's pool, and the number of times that the player has won each of them. */
function getGrandPrizes({ SuperRewardChooseCnt: wins, Level }: Progress) {
  const pool = pools.find(({ levels }) => levels.includes(Level));
  if (!pool) throw new RequestError(Code.IllegalParameter);
  return { prizes: pool.reward.map(parseGrandPrize), wins: wins.getOrCreate(pool.ID).Reward };
}

/**
 * Whether the next door hides the grand prize. It appears once a certain number of doors are open, no matter
 * which. If the player chooses the prize later than that, it is behind the next door. Throws if only one door
 * is left and no prize was chosen.
 */
function isGrandPrizeNext(tier: Tier) {
  if (isWon(tier)) return false;
  const opened = tier.Grids.values().filter((state) => state !== CLOSED_STATE).length;
  if (tier.SuperRewardIndex) return opened + 1 >= tier.SuperRewardAppearCnt;
  if (opened + 1 === DOOR_COUNT) throw new RequestError(Code.Locked);
  return false;
}

function takeSmallPrize({ NormalRewardAppearNum: drawnPrizes }: Tier) {
  const available = [...smallPrizes.keys()].filter(
    (index) => (drawnPrizes.get(index) ?? 0) < DOORS_PER_PRIZE,
  );
  const prizeIndex = pickRandom(available);
  drawnPrizes.add(prizeIndex, (drawnPrizes.get(prizeIndex) ?? 0) + 1);
  return smallPrizes[prizeIndex];
}

function takeGrandPrize(progress: Progress, tier: Tier): ItemCount {
  const { wins } = getGrandPrizes(progress);
  wins.add(tier.SuperRewardIndex, (wins.get(tier.SuperRewardIndex) ?? 0) + 1);
  return { itemId: tier.SuperRewardId, count: tier.SuperRewardNum };
}

export const handlers: Handlers = {
  CujuMainInfo({ record }) {
    requireTier(record);
  },

  CujuOpenGrid({ record }, { index }) {
    const { progress, tier } = requireTier(record);
    const door = requireInteger(index);
    if (tier.Grids.get(door) !== CLOSED_STATE) throw new RequestError(Code.NotServed);
    const isGrand = isGrandPrizeNext(tier);
    pay(record, [cost]);
    progress.ConsumeItemCnt += cost.count;
    tier.Grids.add(door, isGrand ? GRAND_PRIZE : OPEN_STATE);
    const prize = isGrand ? takeGrandPrize(progress, tier) : takeSmallPrize(tier);
    return { Data: give(record, [prize]), RewardType: Number(isGrand) };
  },

  /** Chooses the grand prize. The player may change it until it is won. */
  CujuSecReward({ record }, { index }) {
    const { progress, tier } = requireTier(record);
    const { prizes, wins } = getGrandPrizes(progress);
    const prize = prizes.find((each) => each.index === requireInteger(index));
    if (!prize || isWon(tier)) throw new RequestError(Code.IllegalParameter);
    if ((wins.get(prize.index) ?? 0) >= prize.maxWins) throw new RequestError(Code.Locked);
    tier.SuperRewardIndex = prize.index;
    tier.SuperRewardId = prize.itemId;
    tier.SuperRewardNum = prize.itemCount;
  },

  CujuInNextLevel({ record }) {
    const { progress, tier } = requireTier(record);
    if (!isWon(tier) || progress.Level >= maxLevel) throw new RequestError(Code.NotServed);
    enterTier(progress, progress.Level + 1);
  },

  CujuProgressAward({ record }) {
    const { progress } = requireTier(record);
    const rewards = takeMilestones(progress, 1);
    // If there is nothing to claim, the next run must have begun and reset the counters.
    if (rewards.length === 0) throw new RequestError(Code.JustEnded);
    return { Data: give(record, rewards) };
  },
};
