import type { GamePlayer } from "#scripts/entity/game_player";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { addGloop, countItem, getFragmentCount, getOrCreateStack, give, pay } from "../bag";
import { type Bonus, BonusArea, parseBonuses } from "../bonus";
import type { Handlers } from "../handler";
import { BREAKTHROUGH_POINT_ID, EXPERIENCE_CRYSTAL_ID, TALENT_POINT_ID } from "../items";
import { resend } from "../player";
import { getPropValue } from "../properties";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger, requireRow } from "../request_error";
import { gloopBook, tables } from "../tables";

/** Each level above this one also brings points for breakthroughs. */
const LAST_LEVEL_WITHOUT_BREAKTHROUGH = 100;

function requireUpgradableGloop(record: GamePlayer, value: unknown) {
  const gloop = record.GloopManager.get(requireInteger(value));
  const row = gloop && gloopBook.getOne(gloop.ID);
  if (!row) throw new RequestError(Code.GloopNotOwned);
  return {
    gloop,
    row,
    highest: tables.GloopPromoteConfigData.getMaxLevel(row.quality, gloop.Star) ?? row.maxLevel,
  };
}

/** Returns the factor by which the stars of all gloops multiply the attack, according to the table. */
export function getStarFactor({ GloopManager }: GamePlayer) {
  const factors = GloopManager.values().map(({ ID, Star }) => {
    const quality = gloopBook.getOne(ID)?.quality;
    return quality ? 1 + tables.GloopPromoteConfigData.getAttrValue(quality, Star) : 1;
  });
  return factors.reduce((product, factor) => product * factor, 1);
}

/** Returns the bonuses that gloops unlock with their levels, and a single one for the stars of all gloops. */
export function bonuses(record: GamePlayer): Bonus[] {
  const bonuses: Bonus[] = [];
  for (const gloop of record.GloopManager.values()) {
    const row = gloopBook.getOne(gloop.ID);
    if (!row) continue;
    row.skill.forEach((text, index) => {
      if (gloop.Level >= row.skillUnlock[index]) bonuses.push(...parseBonuses(text));
    });
  }
  const formerStars = record.AttackProp.MultiArea.get(BonusArea.FormerStars) ?? 0;
  return [
    ...bonuses,
    { prop: "AttackProp", value: getStarFactor(record) - 1, area: BonusArea.Stars },
    { prop: "AttackProp", value: formerStars, area: BonusArea.FormerStars },
  ];
}

export const handlers: Handlers = {
  /** Feeds crystals to a gloop, but no more than it can use. */
  GloopUpgrade({ record }, { GloopId, Count }) {
    const { gloop, row, highest } = requireUpgradableGloop(record, GloopId);
    const crystals = Math.min(requireInteger(Count), countItem(record, EXPERIENCE_CRYSTAL_ID));
    const experience = Math.floor(row.upLevelAddExp * (1 + getPropValue(record, "GloopExpAdditionProp")));
    const before = gloop.Level;
    let usedCount = 0;
    while (usedCount < crystals && gloop.Level < highest) {
      gloop.Exp += experience;
      usedCount++;
      let neededExp = tables.GloopGrowthData.getNeedExpByLevel(gloop.Level);
      while (neededExp && gloop.Exp >= neededExp && gloop.Level < highest) {
        gloop.Exp -= neededExp;
        gloop.Level++;
        neededExp = tables.GloopGrowthData.getNeedExpByLevel(gloop.Level);
      }
    }
    // Send these values even if they haven't changed: the client has already updated its own copy, perhaps
    // with another result.
    resend(gloop, "Level");
    resend(gloop, "Exp");
    resend(getOrCreateStack(record, EXPERIENCE_CRYSTAL_ID), "Count");
    if (usedCount === 0) throw new RequestError(gloop.Level < highest ? Code.TooFewItems : Code.HighestLevel);

    pay(record, [{ itemId: EXPERIENCE_CRYSTAL_ID, count: usedCount }]);
    const levels = gloop.Level - before;
    give(record, [
      { itemId: TALENT_POINT_ID, count: levels },
      {
        itemId: BREAKTHROUGH_POINT_ID,
        count: gloop.Level - Math.max(before, LAST_LEVEL_WITHOUT_BREAKTHROUGH),
      },
    ]);
    advanceQuests(record, "strengthen_blop_level", levels);
  },

  GloopActivate({ record }, { GloopId }) {
    const { ID, fragmentID, quality } = requireRow(gloopBook, GloopId);
    if (record.GloopManager.get(ID)) throw new RequestError(Code.NotServed);
    pay(record, [{ itemId: fragmentID, count: getFragmentCount(quality) }]);
    addGloop(record, ID);
  },

  /** Adds a star to a gloop at its highest level, which allows more levels. */
  GloopPromote({ record }, { GloopId }) {
    const { gloop, row, highest } = requireUpgradableGloop(record, GloopId);
    const stars = tables.GloopPromoteConfigData;
    const nextStar = gloop.Star + 1;
    if (nextStar > stars.getMaxStar(row.quality)) throw new RequestError(Code.HighestLevel);
    if (gloop.Level < highest) throw new RequestError(Code.Locked);
    const items = stars
      .getItemConsume(row.quality, nextStar)
      .map(([itemId, count]): ItemCount => ({ itemId, count }));
    pay(record, [
      ...items,
      { itemId: row.fragmentID, count: stars.getFragmentConsume(row.quality, nextStar) },
    ]);
    gloop.Star = nextStar;
  },
};
