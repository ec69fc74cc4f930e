import type { ContractItem, ContractManager } from "#scripts/entity/collection_records";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { LOCKED_STATE } from "#scripts/game_data/rules/growth_rules";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { ContractConfigData } from "#scripts/game_data/tables/contract_config_data";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { pay } from "../bag";
import type { Bonus } from "../bonus";
import type { Handlers } from "../handler";
import { pickByWeight, rollInteger } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import { loadedTables, unlockRules } from "../tables";
import { isUnlocked } from "../unlocks";

type Slot = TableRow<"ContractConfigData">;

/** The pages of pacts. Each signing of a page rolls new random bonuses for its slots. */
const pages = new ContractConfigData(loadedTables.ContractConfigData);
const pools = new ConfigData(loadedTables.ContractAttrPoolConfigData);
const grades = Object.values(new ConfigData(loadedTables.ContractColorPoolConfigData).getAll());

/** Area of the pacts' bonuses. They add up, and multiply those of all other areas. */
const BONUS_AREA = 13;
/** Number of signings after which a page's passive bonus is complete, and the next page opens. */
const COMPLETE_COUNT = 2500;
/** Number of steps from 0 to the maximum of a rolled bonus. */
const STEP_COUNT = 10_000;

const getRange = ({ quenching }: Slot) => quenching.split(",").map(Number);

/** Returns the row with the price and the bonuses of the next signing. */
function findCurrentRow(slots: readonly Slot[], count: number) {
  return slots.find((slot) => {
    const [from, to] = getRange(slot);
    return from <= count && (to === -1 || count <= to);
  });
}

/**
 * Whether a page is open. "ContractCountAndPos:2500,2" means that page 2 must have been signed 2500 times.
 */
function isOpen(record: GamePlayer, page: number) {
  const key = `ContractPos${page}`;
  const [, count, requiredPage] =
    unlockRules.getOne(key)?.UnlockCondition.match(/ContractCountAndPos:(\d+),(\d+)/) ?? [];
  const signingCount = requiredPage ? (record.ContractMgr.get(Number(requiredPage))?.Count ?? 0) : 0;
  return isUnlocked(record, key) && signingCount >= Number(count ?? 0);
}

function requireOpenPage(record: GamePlayer, value: unknown) {
  const page = requireInteger(value);
  const slots = pages.getContractCfg(page);
  if (slots.length === 0) throw new RequestError(Code.IllegalParameter);
  if (!isOpen(record, page)) throw new RequestError(Code.Locked);
  return { page, slots, pact: record.ContractMgr.get(page) };
}

const getLockedItems = (pact: ContractManager | undefined) =>
  pact?.ContractItems.values().filter(({ lockState }) => lockState === LOCKED_STATE) ?? [];

function getCost({ LevelItem, lockItem }: Slot, lockedCount: number): ItemCount[] {
  const locks = parseItems(lockItem).map(({ itemId, count }) => ({ itemId, count: count * lockedCount }));
  return [...parseItems(LevelItem), ...locks];
}

/** Parses "AttackProp:500%". */
function parseMaximum(text: string) {
  const [attr, maximum] = text.split(":");
  return { attr, maximum: Number.parseFloat(maximum) / (maximum.endsWith("%") ? 100 : 1) };
}

function rollBonus(poolId: number): Pick<ContractItem, "attr" | "value"> {
  const pool = pools.getOne(poolId) as unknown as Record<string, string | number>;
  const options = Array.from({ length: 20 }, (_, index) => index + 1).filter((n) => pool[`attr_${n}_name`]);
  const option = pickByWeight(options, (n) => Number(pool[`attr_${n}_weight`]));
  const { attr, maximum } = parseMaximum(String(pool[`attr_${option}_name`]));
  const grade = pickByWeight(grades, ({ show_value }) => show_value);
  // Start just above the lower limit, which belongs to the grade below.
  const fraction =
    rollInteger(Math.round(grade.min_value * STEP_COUNT) + 1, Math.round(grade.max_value * STEP_COUNT)) /
    STEP_COUNT;
  return { attr, value: maximum * fraction };
}

/** Updates the page's passive bonus, which rises with each signing until it reaches its maximum. */
function updatePassiveBonuses({ FixContractItems, Count }: ContractManager, { fix_attr }: Slot) {
  const progress = Math.min(1, Count / COMPLETE_COUNT);
  for (const [index, text] of fix_attr.entries()) {
    const { attr, maximum } = parseMaximum(text);
    Object.assign(FixContractItems.getOrCreate(index + 1), { attr, value: maximum * progress });
  }
}

/**
 * Replaces recovery bonuses with skill damage. Only older pacts have them, and fights ignore them, because
 * recovery grows with the health bonuses.
 */
export function updateDerivedData({ ContractMgr }: GamePlayer) {
  for (const { ContractItems } of ContractMgr.values())
    for (const item of ContractItems.values())
      if (item.attr === "RecoverProp")
        Object.assign(item, { attr: "GloopSkillDmgInProp", value: item.value / 30 });
}

export function bonuses({ ContractMgr }: GamePlayer): Bonus[] {
  return ContractMgr.values().flatMap(({ ContractItems, FixContractItems }) =>
    [...ContractItems.values(), ...FixContractItems.values()].map(({ attr, value }) => ({
      prop: attr,
      value,
      area: BONUS_AREA,
    })),
  );
}

export const handlers: Handlers = {
  /** Signs a page: rolls all open slots that aren't locked. */
  Quen_Ching({ record }, { ID }) {
    const { page, slots, pact } = requireOpenPage(record, ID);
    const count = pact?.Count ?? 0;
    const row = findCurrentRow(slots, count);
    const isLocked = (slot: Slot) => pact?.ContractItems.get(slot.ID)?.lockState === LOCKED_STATE;
    const freeSlots = slots.filter((slot) => getRange(slot)[0] <= count + 1 && !isLocked(slot));
    if (!row || freeSlots.length === 0) throw new RequestError(Code.IllegalParameter);
    pay(record, getCost(row, getLockedItems(pact).length));

    const pactPage = record.ContractMgr.getOrCreate(page);
    pactPage.Count = count + 1;
    for (const { ID: slot } of freeSlots) {
      const item = Object.assign(new GameEntity.ContractItem(), rollBonus(row.attrPoolId));
      pactPage.ContractItems.add(slot, item);
    }
    updatePassiveBonuses(pactPage, row);
  },

  Lock_Contract({ record }, { ID, PageIds }) {
    const { pact } = requireOpenPage(record, ID);
    const item = pact?.ContractItems.get(requireInteger(PageIds));
    if (!pact || !item) throw new RequestError(Code.IllegalParameter);
    const isLast = pact.ContractItems.keys().length - getLockedItems(pact).length <= 1;
    if (item.lockState !== LOCKED_STATE && isLast) throw new RequestError(Code.NotServed);
    item.lockState = item.lockState === LOCKED_STATE ? 0 : LOCKED_STATE;
  },
};
