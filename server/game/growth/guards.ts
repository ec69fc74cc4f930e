import type { GamePlayer } from "#scripts/entity/game_player";
import type { GuardAttr } from "#scripts/entity/guard_records";
import {
  GUARD_RULE_ID,
  getTrainingCost,
  HoleState,
  hasNewBonus,
  isHoleLocked,
  isLastFreeHole,
  sumBookLevels,
} from "#scripts/game_data/rules/guard_rules";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { pay } from "../bag";
import type { Bonus } from "../bonus";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { pickIndexByWeight, pickRandom } from "../random";
import { Code, RequestError, requireIdList, requireInteger } from "../request_error";
import { loadedTables } from "../tables";

type Guard = TableRow<"GuardConfigData">;
type StatBonus = Pick<GuardAttr, "Quality" | "AttrId" | "AttrValue" | "AttrRate">;

const guardTable = new ConfigData(loadedTables.GuardConfigData);

/** Area of the collection book's bonuses, to which those of the guards are added. */
const BOOK_AREA = 5;
const EMPTY_BONUS: StatBonus = { Quality: 0, AttrId: "", AttrValue: 0, AttrRate: 0 };

/** Returns a random stat bonus of the guard, in a random quality. The best quality has the stat's maximum. */
function rollBonus({ Attributes, Weights }: Guard): StatBonus {
  const [AttrId, maximum] = pickRandom(Attributes).split(":");
  const Quality = 1 + pickIndexByWeight(Weights);
  const AttrRate = Quality / Weights.length;
  return { Quality, AttrId, AttrValue: Number(maximum) * AttrRate, AttrRate };
}

/** Adds the guards that the level of the collection book unlocks, with their first stat bonuses. */
export function settle({ record }: Player) {
  const level = sumBookLevels(record.CollectionMgr);
  for (const row of loadedTables.GuardConfigData ?? [])
    if (level >= row.BookLevel && !record.GuardMgr.Guards.get(row.ID)) addGuard(record, row);
}

function addGuard({ GuardMgr }: GamePlayer, row: Guard) {
  const { Rules } = GuardMgr.Guards.getOrCreate(row.ID, { GuardId: row.ID });
  const { Holes } = Rules.getOrCreate(GUARD_RULE_ID, { RuleId: GUARD_RULE_ID });
  for (let HoleId = 1; HoleId <= row.Holes; HoleId++)
    Object.assign(Holes.getOrCreate(HoleId, { HoleId }).Attr, rollBonus(row));
}

/**
 * Replaces recovery bonuses with half as much critical damage. Only older guards have them, and fights ignore
 * them, because recovery grows with the health bonuses.
 */
export function updateDerivedData({ GuardMgr }: GamePlayer) {
  const rules = GuardMgr.Guards.values().flatMap(({ Rules }) => Rules.values());
  const statBonuses = rules
    .flatMap(({ Holes }) => Holes.values())
    .flatMap(({ Attr, NewAttr }) => [Attr, NewAttr]);
  for (const statBonus of statBonuses)
    if (statBonus.AttrId === "RecoverProp")
      Object.assign(statBonus, { AttrId: "CritDmgProp", AttrValue: statBonus.AttrValue / 2 });
}

/**
 * Returns the bonuses from the guard of the captain, who is the first gloop of the main line's line-up. All
 * other guards give none.
 */
export function bonuses({ GloopManager, GuardMgr }: GamePlayer): Bonus[] {
  const captain = GloopManager.values().find(({ isBattle }) => isBattle);
  const guard = captain && GuardMgr.Guards.get(captain.GuardId);
  const holes = guard?.Rules.get(GUARD_RULE_ID)?.Holes.values() ?? [];
  return holes.map(({ Attr }) => ({ prop: Attr.AttrId, value: Attr.AttrValue, area: BOOK_AREA }));
}

function requireGuard({ GuardMgr }: GamePlayer, value: unknown) {
  const guard = GuardMgr.Guards.get(requireInteger(value));
  const row = guard && guardTable.getOne(guard.GuardId);
  if (!row) throw new RequestError(Code.IllegalParameter);
  return { guard, row };
}

function requireRule(record: GamePlayer, guardId: unknown, ruleId: unknown) {
  const { guard, row } = requireGuard(record, guardId);
  const rule = guard.Rules.get(requireInteger(ruleId));
  if (!rule) throw new RequestError(Code.IllegalParameter);
  return { row, rule, holes: rule.Holes.values() };
}

export const handlers: Handlers = {
  /** Rolls new stat bonuses. The old ones apply until the player accepts the new ones. */
  GuardComprehend({ record }, { GuardId, RuleId, LockHoles }) {
    const { row, rule, holes } = requireRule(record, GuardId, RuleId);
    const lockedIds = requireIdList(LockHoles);
    const freeHoles = holes.filter(({ HoleId }) => !lockedIds.includes(HoleId));
    if (freeHoles.length === 0) throw new RequestError(Code.IllegalParameter);
    pay(record, getTrainingCost(row.Cost, holes.length - freeHoles.length));
    rule.ComprehendCount++;
    for (const hole of holes)
      Object.assign(hole.NewAttr, freeHoles.includes(hole) ? rollBonus(row) : EMPTY_BONUS);
  },

  GuardReplace({ record }, { GuardId, RuleId }) {
    const changed = requireRule(record, GuardId, RuleId).holes.filter(hasNewBonus);
    if (changed.length === 0) throw new RequestError(Code.NotServed);
    for (const { Attr, NewAttr } of changed) {
      const { Quality, AttrId, AttrValue, AttrRate } = NewAttr;
      Object.assign(Attr, { Quality, AttrId, AttrValue, AttrRate });
      Object.assign(NewAttr, EMPTY_BONUS);
    }
  },

  /**
   * Assigns a guard to a gloop, or to none for gloop 0. Each gloop has at most one guard, and each guard at
   * most one gloop.
   */
  GuardWear({ record }, { GuardId, GloopId }) {
    const { guard } = requireGuard(record, GuardId);
    const gloopId = requireInteger(GloopId);
    const gloop = record.GloopManager.get(gloopId);
    if (gloopId !== 0 && !gloop) throw new RequestError(Code.GloopNotOwned);
    const before = record.GloopManager.get(guard.GloopId);
    if (before) before.GuardId = 0;
    const other = gloop && record.GuardMgr.Guards.get(gloop.GuardId);
    if (other) other.GloopId = 0;
    guard.GloopId = gloopId;
    if (gloop) gloop.GuardId = guard.GuardId;
  },

  GuardSetHoleLock({ record }, { GuardId, RuleId, HoleId }) {
    const { rule, holes } = requireRule(record, GuardId, RuleId);
    const hole = rule.Holes.get(requireInteger(HoleId));
    if (!hole || isLastFreeHole(hole, holes)) throw new RequestError(Code.NotServed);
    hole.State = isHoleLocked(hole) ? HoleState.Free : HoleState.Locked;
  },
};
