import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGloop } from "#scripts/entity/roster_records";
import { canDonateFragments, isTempleGloop, MIN_SPARE_STARS } from "#scripts/game_data/rules/temple_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { fragmentsFor } from "#server/game/bag";
import { EXPERIENCE_CRYSTAL } from "#server/game/items";
import { gloopBook, loaded, tables } from "#server/game/tables";
import type { AutoPlayer } from "./auto_player";

const HERO_TICKET = 11014001;
/** Number of gloops that fight or support. */
const TEAM_SIZE = 6;
const LINEUP_FIGHT_TYPES = [
  AppConst.MainFieldType,
  AppConst.ArenaPVPType,
  AppConst.WorldBossType,
  AppConst.WestJourneyId,
  AppConst.DungeonMountId,
];
/** At and above this level, each further one costs several times as much. */
const EXPENSIVE_LEVEL = 100;
/** Worst first. */
const QUALITIES = ["A", "S", "SS", "SSS"];

const stars = tables.GloopPromoteConfigData;
const allHeroes = Object.values(gloopBook.getAll());
const qualityOf = ({ ID }: GameGloop) => gloopBook.getField(ID, "quality") ?? "";
const rank = (hero: GameGloop) => QUALITIES.indexOf(qualityOf(hero));

/** Returns the best gloops, in the order in which they fight. */
export const teamOf = ({ GloopManager }: GamePlayer) =>
  GloopManager.values()
    .sort((a, b) => b.Star - a.Star || b.Level - a.Level || rank(b) - rank(a) || a.ID - b.ID)
    .slice(0, TEAM_SIZE);

export function summonHeroes(me: AutoPlayer) {
  const { GameGloopDrawManager: pools, RoleDrawManager } = me.record;
  me.succeeds("RoleDraw", { DrawCount: 1 });
  me.succeeds("GloopDrawMainInfo");
  // Distributes the tickets equally between the seasonal and the permanent pools.
  const machines = [
    () => pools.keys().some((id) => me.succeeds("GloopDrawCard", { poolId: Number(id), drawCnt: 10 })),
    () => me.succeeds("RoleDraw", { DrawCount: 10 }),
  ];
  for (let isLeft = true; isLeft && me.itemCount(HERO_TICKET) >= 10; ) {
    const drawn = pools.values().reduce((sum, { DrawCnt }) => sum + DrawCnt, 0);
    const turn = Number(drawn > RoleDrawManager.Count);
    isLeft = [turn, 1 - turn].some((machine) => machines[machine]());
  }
  // Choose the first legend that is available.
  (loaded.LegendDrawCardData ?? []).some(({ itemId }) =>
    me.succeeds("LegendBlopDrawChoose", { ItemId: itemId }),
  );
  me.drawAll("LegendBlopDraw");
}

/** Raises one gloop after the other, because the bonuses of their stars multiply. */
export function raiseHeroes(me: AutoPlayer) {
  const { GloopManager } = me.record;
  for (const { ID, fragmentID, quality } of allHeroes)
    if (!GloopManager.get(ID) && me.itemCount(fragmentID) >= fragmentsFor(quality))
      me.succeeds("GloopActivate", { GloopId: ID });
  while (nextToRaise(me).some((hero) => raise(me, hero)));
  lineUp(me);
  feedTemple(me);
}

const highestLevel = (hero: GameGloop) =>
  stars.getMaxLevel(qualityOf(hero), hero.Star) ?? gloopBook.getField(hero.ID, "maxLevel") ?? 0;

const hasFragments = (me: AutoPlayer, hero: GameGloop) =>
  me.itemCount(gloopBook.getField(hero.ID, "fragmentID") ?? 0) >=
  stars.getFragmentConsume(qualityOf(hero), hero.Star + 1);

/**
 * Returns how much the next two stars multiply the bonus, relative to their price in crowns. Two stars,
 * because one of them may add nothing.
 */
function bonusPerCrown(hero: GameGloop) {
  const quality = qualityOf(hero);
  const next = Math.min(hero.Star + 2, stars.getMaxStar(quality));
  if (next <= hero.Star) return 0;
  const worth = (star: number) => Math.log(1 + stars.getAttrValue(quality, star));
  const price = (star: number) =>
    stars.getItemConsume(quality, star).reduce((sum, [, count]) => sum + count, 0);
  return (worth(next) - worth(hero.Star)) / (price(hero.Star + 1) + price(next));
}

/** Gloops that can be raised: first those below the expensive levels, then by `bonusPerCrown`. */
const nextToRaise = (me: AutoPlayer) =>
  me.record.GloopManager.values()
    .filter(
      (hero) =>
        hero.Level < highestLevel(hero) ||
        (hero.Star < stars.getMaxStar(qualityOf(hero)) && hasFragments(me, hero)),
    )
    .sort(
      (a, b) =>
        Number(a.Level >= EXPENSIVE_LEVEL) - Number(b.Level >= EXPENSIVE_LEVEL) ||
        bonusPerCrown(b) - bonusPerCrown(a) ||
        b.Level - a.Level ||
        a.ID - b.ID,
    );

/** Raises a gloop. Returns whether it got a star, after which it may be another one's turn. */
function raise(me: AutoPlayer, hero: GameGloop) {
  const GloopId = hero.ID;
  if (hero.Level < highestLevel(hero) && me.itemCount(EXPERIENCE_CRYSTAL) > 0)
    me.succeeds("GloopUpgrade", { GloopId, Count: me.itemCount(EXPERIENCE_CRYSTAL) });
  return hero.Level >= highestLevel(hero) && me.succeeds("GloopPromote", { GloopId });
}

function lineUp(me: AutoPlayer) {
  const team = teamOf(me.record).map(({ ID }) => ID);
  // Try smaller line-ups too, because the main line opens its slots one by one.
  for (const Type of LINEUP_FIGHT_TYPES)
    for (let count = team.length; count > 0; count--)
      if (me.succeeds("SetBattleLineup", { Type, BlopIds: team.slice(0, count).join() })) break;
}

/** Feeds the temple with the fragments of gloops that have all their stars. */
function feedTemple(me: AutoPlayer) {
  const { GloopManager, BlopAwakeningMgr } = me.record;
  const isSpare = (id: number) => (GloopManager.get(id)?.Star ?? 0) >= MIN_SPARE_STARS;
  const spare = allHeroes.filter((row) => canDonateFragments(row) && isSpare(row.ID));
  for (const { ID: blopId, SSConsume } of allHeroes.filter(isTempleGloop))
    for (const { fragmentID } of spare)
      while (me.itemCount(fragmentID) > 0) {
        const missing = SSConsume - (BlopAwakeningMgr.get(blopId)?.ProgressBar ?? 0);
        const shard = `${fragmentID},${Math.min(missing, me.itemCount(fragmentID))}`;
        const isFed = me.succeeds("Blop_Awaken_Progress_Bar", { blopId, shard });
        if (!me.succeeds("Blop_Awaken_Summon", { blopId }) && !isFed) break;
      }
}
