import type { GamePlayer } from "#scripts/entity/game_player";
import {
  findTreasuryRound,
  getWeight,
  type TreasuryBar,
  type TreasuryReward,
} from "#scripts/game_data/rules/treasury_rules";
import { countItem, give, pay } from "../bag";
import { isAutoOpened } from "../boxes";
import { requireDrawCount } from "../draws/ticket_draws";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { pickByWeight } from "../random";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";
import { findRunningPart, requireRunningPart, updatePartRun } from "./celebration";

declare module "../player" {
  interface ServerState {
    /** Start of the run that the treasury's record belongs to, in seconds. */
    treasuryRun?: number;
  }
}

const PART_NAME = "Baoku";
/** Festival Coins for a full progress bar, in addition to the drawn items. */
const FULL_BAR_REWARD = { itemId: 11022043, count: 10 };

/** The progress bars, in order. Each draw fills a part of the current one. */
const bars = tables.BaoKuProgressData.getArray();
const rewards = tables.BaoKuRewardPoolData.getArray();

type Treasury = GamePlayer["ActivityManager"]["BaoKuActManager"];

const getTreasury = ({ ActivityManager }: GamePlayer): Treasury => ActivityManager.BaoKuActManager;

export function settle(player: Player) {
  const treasury = getTreasury(player.record);
  updatePartRun(player, PART_NAME, {
    edition: player.serverState.treasuryRun ?? 0,
    collect: () => [],
    begin(run) {
      player.serverState.treasuryRun = run;
      treasury.Version = findRunningPart(player.record, PART_NAME)?.part.Version ?? 0;
      treasury.ConsumeItemCnt = 0;
      treasury.RewardHistory.clear();
    },
  });
}

/**
 * Returns the progress bar to which a 0-based draw belongs. After the last bar, all draws belong to the first
 * one.
 */
const getBar = (draw: number): TreasuryBar => findTreasuryRound(bars, draw)?.cfg ?? bars[0];

const countWins = ({ RewardHistory }: Treasury, { ID }: TreasuryReward): number => RewardHistory.get(ID) ?? 0;

/**
 * Whether a guaranteed reward is due. "2:109" guarantees the third win by the 109th draw. If the reward can't
 * be won at that draw, because that draw's progress bar doesn't offer it, it comes with the last earlier draw
 * that can bring it.
 */
function isDue(treasury: Treasury, reward: TreasuryReward) {
  const promises = reward.Guaranteed.map((promise) => promise.split(":").map(Number));
  const limit = promises.find(([win]) => win === countWins(treasury, reward))?.[1];
  if (limit === undefined) return false;
  for (let drawNumber = treasury.ConsumeItemCnt + 1; drawNumber < limit; drawNumber++)
    if (getWeight(getBar(drawNumber).barType, reward) > 0) return false;
  return true;
}

/**
 * Returns the rewards that the next draw can bring. An empty treasury is refilled, so that no key is
 * worthless.
 */
function getAvailableRewards(treasury: Treasury) {
  const draw = treasury.ConsumeItemCnt;
  const { barType } = getBar(draw);
  const pool = rewards.filter((reward) => getWeight(barType, reward) > 0 && reward.MinDrawTimes <= draw);
  const remaining = pool.filter((reward) => countWins(treasury, reward) < reward.MaxRewardTimes);
  if (remaining.length > 0) return remaining;
  for (const { ID } of pool) treasury.RewardHistory.add(ID, 0);
  return pool;
}

function drawReward(treasury: Treasury) {
  const availableRewards = getAvailableRewards(treasury);
  const { barType } = getBar(treasury.ConsumeItemCnt);
  const wonReward =
    availableRewards.find((reward) => isDue(treasury, reward)) ??
    pickByWeight(availableRewards, (reward) => getWeight(barType, reward));
  treasury.ConsumeItemCnt++;
  treasury.RewardHistory.add(wonReward.ID, countWins(treasury, wonReward) + 1);
  return wonReward;
}

/** Returns the number of progress bars that are full after this many draws. */
const countFullBars = (draws: number) => {
  const bar = findTreasuryRound(bars, draws)?.cfg;
  return bar ? bars.indexOf(bar) : bars.length;
};

export const handlers: Handlers = {
  BaoKuDraw({ record }, { DrawCount }) {
    const keyId = requireRunningPart(record, PART_NAME).part.itemID;
    const count = requireDrawCount(DrawCount);
    if (countItem(record, keyId) < count) throw new RequestError(Code.TooFewItems);
    pay(record, [{ itemId: keyId, count }]);
    const treasury = getTreasury(record);
    const before = countFullBars(treasury.ConsumeItemCnt);
    const wonRewards = Array.from({ length: count }, () => drawReward(treasury));
    const newFullBars = countFullBars(treasury.ConsumeItemCnt) - before;
    const prizes = wonRewards.map(({ ItemId, Count }) => ({ itemId: ItemId, count: Count }));
    const [chests, others] = [true, false].map((isChest) =>
      prizes.filter(({ itemId }) => isAutoOpened(itemId) === isChest),
    );
    give(record, others);
    // Include chests among the extra rewards, because the conveyor belt only shows the closed chest.
    const extras = give(record, [
      ...chests,
      { ...FULL_BAR_REWARD, count: newFullBars * FULL_BAR_REWARD.count },
    ]);
    return {
      CurrType: getBar(treasury.ConsumeItemCnt).barType,
      Data: wonRewards.map(({ ID, ShowType }) => [ID, ShowType]),
      ExtReward: Object.keys(extras).length > 0 ? extras : undefined,
    };
  },
};
