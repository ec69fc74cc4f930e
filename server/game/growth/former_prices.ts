import { MOUNT_LEVELS_PER_TIER } from "#scripts/game_data/rules/growth_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { pools } from "../draws/draws";
import type { Player } from "../player";
import { tables } from "../tables";

/*
 * Summon levels and mounts cost less in older versions. Players who come from there keep their progress: a
 * player who had paid half of the next step has still paid half of it. Needed as long as a host may update
 * from a version before 2 January 2027.
 */

/** Number of summons for the next level, by pool and level. */
const FORMER_SUMMONS: Record<number, Record<number, number | undefined> | undefined> = {
  1: { 7: 2500, 8: 3700, 9: 4500 },
  2: { 7: 2700, 8: 4200, 9: 4800 },
  3: { 7: 3400, 8: 4300, 9: 5300 },
};
/** Number of saddles for the next mount, by tier of the current one. */
const FORMER_SADDLES: Record<number, number | undefined> = { 2: 30, 3: 60, 4: 100, 5: 110, 6: 150 };

/** Runs once per player. New players have nothing to convert. */
export function settle({ record }: Player) {
  if (record.HasCurrentPrices) return;
  record.HasCurrentPrices = 1;
  const { BagManager, DrawManager, MountMgr } = record;

  for (const pool of DrawManager.keys().map(Number)) {
    const card = DrawManager.get(pool);
    const formerPrice = card && FORMER_SUMMONS[pool]?.[card.level];
    const price = card && tables.DrawCardData.getExp(card.level, pools[pool]?.name);
    if (formerPrice && price) card.exp = Math.floor(price * Math.min(1, card.exp / formerPrice));
  }

  const lastLevel = tables.BaseMountConfigData.getCfgByStateAndLevel(
    MountMgr.MountTier,
    MOUNT_LEVELS_PER_TIER,
  );
  const [price] = parseItems(lastLevel?.RankExp ?? "");
  const formerCount = FORMER_SADDLES[MountMgr.MountTier];
  if (!price || !formerCount) return;
  const convert = (count: number) => Math.floor((count * price.count) / formerCount);
  const saddles = BagManager.get(price.itemId);
  if (saddles) saddles.Count = convert(saddles.Count);
  if (MountMgr.MountLevel === MOUNT_LEVELS_PER_TIER) MountMgr.MountLevelExp = convert(MountMgr.MountLevelExp);
}
