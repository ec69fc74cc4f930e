import { MOUNT_LEVELS_PER_TIER } from "#scripts/game_data/rules/growth_rules";
import { pools } from "#server/game/draws/draws";
import type { Player } from "#server/game/player";
import { tables } from "#server/game/tables";
import { findStacks } from "./find_stacks";

/*
 * Summon levels, mounts and the awakening of rings cost less in versions before 2 January 2027, and the chosen legend
 * took fewer draws. Players who come from there keep their progress: a player who had paid half of the next step has
 * still paid half of it.
 */

declare module "#server/game/player" {
  interface ServerState {
    /**
     * Set once the player's progress and savings were converted. An older version keeps it, so that nothing is
     * converted twice if a host returns to that version and updates again.
     */
    hasCurrentPrices?: true;
  }
}

/** Number of summons for the next level, by pool and level. */
const FORMER_SUMMONS: Record<number, Record<number, number | undefined> | undefined> = {
  1: { 7: 2500, 8: 3700, 9: 4500 },
  2: { 7: 2700, 8: 4200, 9: 4800 },
  3: { 7: 3400, 8: 4300, 9: 5300 },
};
const SADDLE_ID = 11016002;
/**
 * Former and current price of the next mount, in saddles, by tier of the current one. With the last mount,
 * saddles are only used in the Saddle Shop, so that its prices count.
 */
const SADDLE_PRICES: Record<number, [former: number, current: number] | undefined> = {
  2: [30, 60],
  3: [60, 120],
  4: [100, 250],
  5: [110, 450],
  6: [150, 700],
  7: [10, 40],
};

const AWAKENING_STONE_ID = 11012003;
/** Price of all stars of an awakened ring, in Awakening Stones, as a multiple of the former price (865 / 212). */
const AWAKENING_PRICE_RATIO = 4;

/** Number of draws that guaranteed the chosen legend. */
const FORMER_GUARANTEE = 100;

/** Runs once per player. New players have nothing to convert. */
export function settle({ record, serverState }: Player) {
  if (serverState.hasCurrentPrices) return;
  serverState.hasCurrentPrices = true;
  const { DrawManager, LegendGloopDrawManager, MountMgr } = record;

  for (const pool of DrawManager.keys().map(Number)) {
    const card = DrawManager.get(pool);
    const formerPrice = card && FORMER_SUMMONS[pool]?.[card.level];
    const price = card && tables.DrawCardData.getExp(card.level, pools[pool]?.name);
    if (formerPrice && price) card.exp = Math.floor(price * Math.min(1, card.exp / formerPrice));
  }

  // The same number of draws remains until the legend is guaranteed.
  const guarantee = tables.LegendDrawCardData.getOne(LegendGloopDrawManager.GuaranteeItem)?.guarantee ?? 0;
  if (LegendGloopDrawManager.ChooseGuaranteeCount > 0 && guarantee > FORMER_GUARANTEE)
    LegendGloopDrawManager.ChooseGuaranteeCount += guarantee - FORMER_GUARANTEE;

  for (const stones of findStacks(record, AWAKENING_STONE_ID)) stones.Count *= AWAKENING_PRICE_RATIO;

  const [formerPrice, price] = SADDLE_PRICES[MountMgr.MountTier] ?? [1, 1];
  const convert = (count: number) => Math.floor((count * price) / formerPrice);
  for (const saddles of findStacks(record, SADDLE_ID)) saddles.Count = convert(saddles.Count);
  if (MountMgr.MountLevel === MOUNT_LEVELS_PER_TIER) MountMgr.MountLevelExp = convert(MountMgr.MountLevelExp);
}
