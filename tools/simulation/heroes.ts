import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGloop } from "#scripts/entity/roster_records";
import { canDonateFragments, isTempleGloop, MIN_SPARE_STARS } from "#scripts/game_data/rules/temple_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { getFragmentCount } from "#server/game/bag";
import { EXPERIENCE_CRYSTAL_ID } from "#server/game/items";
import { gloopBook, loadedTables, tables } from "#server/game/tables";
import { repeatWhile } from "#server/repeat_while";
import type { AutoPlayer } from "./auto_player";

const HERO_TICKET_ID = 11014001;
/** Number of gloops that fight or support. */
const TEAM_SIZE = 6;
const LINEUP_FIGHT_TYPES = [
  AppConst.MainFieldType,
  AppConst.ArenaPVPType,
  AppConst.WorldBossType,
  AppConst.WestJourneyId,
  AppConst.DungeonMountId,
];
/** At and above this level, the next one costs more than twice as much as below it. */
const EXPENSIVE_LEVEL = 100;
/** Worst first. */
const QUALITIES = ["A", "S", "SS", "SSS"];

const promotions = tables.GloopPromoteConfigData;
const allHeroes = Object.values(gloopBook.getAll());
const getQuality = ({ ID }: GameGloop) => gloopBook.getField(ID, "quality") ?? "";
const getQualityRank = (hero: GameGloop) => QUALITIES.indexOf(getQuality(hero));

/** Returns the best gloops, in the order in which they fight. */
export const getBestTeam = ({ GloopManager }: GamePlayer) =>
  GloopManager.values()
    .sort(
      (a, b) => b.Star - a.Star || b.Level - a.Level || getQualityRank(b) - getQualityRank(a) || a.ID - b.ID,
    )
    .slice(0, TEAM_SIZE);

export function summonHeroes(me: AutoPlayer) {
  const { GameGloopDrawManager: pools, RoleDrawManager } = me.record;
  me.tryRequest("RoleDraw", { DrawCount: 1 });
  me.tryRequest("GloopDrawMainInfo");
  // Distributes the tickets equally between the seasonal and the permanent pools.
  const summons = [
    () => pools.keys().some((id) => me.tryRequest("GloopDrawCard", { poolId: Number(id), drawCnt: 10 })),
    () => me.tryRequest("RoleDraw", { DrawCount: 10 }),
  ];
  repeatWhile(() => {
    if (me.getItemCount(HERO_TICKET_ID) < 10) return false;
    const drawn = pools.values().reduce((sum, { DrawCnt }) => sum + DrawCnt, 0);
    const firstIndex = Number(drawn > RoleDrawManager.Count);
    return [firstIndex, 1 - firstIndex].some((index) => summons[index]());
  });
  // Choose the first legend that is available.
  for (const { itemId } of loadedTables.LegendDrawCardData ?? [])
    if (me.tryRequest("LegendBlopDrawChoose", { ItemId: itemId })) break;
  me.drawAll("LegendBlopDraw");
}

/**
 * Activates gloops, raises them in the order of `listRaisableHeroes`, and updates the line-ups and the
 * temple.
 */
export function raiseHeroes(me: AutoPlayer) {
  const { GloopManager } = me.record;
  for (const { ID, fragmentID, quality } of allHeroes)
    if (!GloopManager.get(ID) && me.getItemCount(fragmentID) >= getFragmentCount(quality))
      me.tryRequest("GloopActivate", { GloopId: ID });
  repeatWhile(() => listRaisableHeroes(me).some((hero) => raise(me, hero)));
  lineUp(me);
  feedTemple(me);
}

const getMaxLevel = (hero: GameGloop) =>
  promotions.getMaxLevel(getQuality(hero), hero.Star) ?? gloopBook.getField(hero.ID, "maxLevel") ?? 0;

const hasFragments = (me: AutoPlayer, hero: GameGloop) =>
  me.getItemCount(gloopBook.getField(hero.ID, "fragmentID") ?? 0) >=
  promotions.getFragmentConsume(getQuality(hero), hero.Star + 1);

/**
 * Returns how much the next two stars raise the bonus, relative to their price in crowns. Looks two stars
 * ahead, because one star alone may add nothing. Compares logarithms, because the bonuses of all gloops
 * multiply.
 */
function getBonusPerCrown(hero: GameGloop) {
  const quality = getQuality(hero);
  const next = Math.min(hero.Star + 2, promotions.getMaxStar(quality));
  if (next <= hero.Star) return 0;
  const getBonus = (star: number) => Math.log(1 + promotions.getAttrValue(quality, star));
  const getPrice = (star: number) =>
    promotions.getItemConsume(quality, star).reduce((sum, [, count]) => sum + count, 0);
  return (getBonus(next) - getBonus(hero.Star)) / (getPrice(hero.Star + 1) + getPrice(next));
}

/** Gloops that can be raised: first those below the expensive levels, then by `getBonusPerCrown`. */
const listRaisableHeroes = (me: AutoPlayer) =>
  me.record.GloopManager.values()
    .filter(
      (hero) =>
        hero.Level < getMaxLevel(hero) ||
        (hero.Star < promotions.getMaxStar(getQuality(hero)) && hasFragments(me, hero)),
    )
    .sort(
      (a, b) =>
        Number(a.Level >= EXPENSIVE_LEVEL) - Number(b.Level >= EXPENSIVE_LEVEL) ||
        getBonusPerCrown(b) - getBonusPerCrown(a) ||
        b.Level - a.Level ||
        a.ID - b.ID,
    );

/** Raises a gloop. Returns whether it got a star, after which it may be another one's turn. */
function raise(me: AutoPlayer, hero: GameGloop) {
  const GloopId = hero.ID;
  if (hero.Level < getMaxLevel(hero) && me.getItemCount(EXPERIENCE_CRYSTAL_ID) > 0)
    me.tryRequest("GloopUpgrade", { GloopId, Count: me.getItemCount(EXPERIENCE_CRYSTAL_ID) });
  return hero.Level >= getMaxLevel(hero) && me.tryRequest("GloopPromote", { GloopId });
}

function lineUp(me: AutoPlayer) {
  const team = getBestTeam(me.record).map(({ ID }) => ID);
  // Try smaller line-ups too, because the main line opens its slots one by one.
  for (const Type of LINEUP_FIGHT_TYPES)
    for (let count = team.length; count > 0; count--)
      if (me.tryRequest("SetBattleLineup", { Type, BlopIds: team.slice(0, count).join() })) break;
}

/** Gives the temple the fragments of gloops that have all their stars, and awakens gloops there. */
function feedTemple(me: AutoPlayer) {
  const { GloopManager, BlopAwakeningMgr } = me.record;
  const isSpare = (id: number) => (GloopManager.get(id)?.Star ?? 0) >= MIN_SPARE_STARS;
  const spareHeroes = allHeroes.filter((row) => canDonateFragments(row) && isSpare(row.ID));
  for (const { ID: blopId, SSConsume } of allHeroes.filter(isTempleGloop))
    for (const { fragmentID } of spareHeroes)
      while (me.getItemCount(fragmentID) > 0) {
        const missing = SSConsume - (BlopAwakeningMgr.get(blopId)?.ProgressBar ?? 0);
        const shard = `${fragmentID},${Math.min(missing, me.getItemCount(fragmentID))}`;
        const isFed = me.tryRequest("Blop_Awaken_Progress_Bar", { blopId, shard });
        if (!me.tryRequest("Blop_Awaken_Summon", { blopId }) && !isFed) break;
      }
}
