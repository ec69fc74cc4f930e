import type { GamePlayer } from "#scripts/entity/game_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { type Bonus, parseBonuses } from "../bonus";
import type { Handlers } from "../handler";
import { Code, RequestError, requireRow } from "../request_error";
import { loadedTables, tables } from "../tables";
import { isUnlocked } from "../unlocks";

/** A set of items in the collection book. The set has a level of its own, which the items' levels limit. */
type Unit = TableRow<"CollectionConfigData">;
/** A set of gloops with a bonus. The set has a level of its own, which the gloops' total level limits. */
type Bond = TableRow<"FettersConfigData">;

/** The player's items and collected units, by `type` of the table row. */
const mapsByType = {
  equip: (record: GamePlayer) => [record.EquipManager.Equips, record.CollectionMgr.EquipUnits] as const,
  skill: (record: GamePlayer) => [record.SkillManager.Skills, record.CollectionMgr.SkillUnits] as const,
  partner: (record: GamePlayer) =>
    [record.PartnerManager.Partners, record.CollectionMgr.PartnerUnits] as const,
  wing: (record: GamePlayer) => [record.WingsManager.Wings, record.CollectionMgr.WingUnits] as const,
};

const getMaps = (record: GamePlayer, { type }: Unit) => mapsByType[type as keyof typeof mapsByType](record);

/**
 * Updates the collection from what the player owns, except for the levels that the player has claimed
 * (`UnitLevel` and `CurLevel`).
 */
export function updateDerivedData(record: GamePlayer) {
  for (const row of loadedTables.CollectionConfigData ?? []) updateUnit(record, row);
  for (const row of loadedTables.FettersConfigData ?? []) updateBond(record, row);
}

function updateUnit(record: GamePlayer, row: Unit) {
  const { ID, unitItems, maxLevel, levelStep } = row;
  const [owned, units] = getMaps(record, row);
  const levels = unitItems.map((id) => owned.get(id)?.Level ?? 0);
  if (!levels.some(Boolean)) return;
  const unit = units.getOrCreate(ID, { UnitID: ID });
  unit.UnitLevelUp = Math.min(maxLevel, Math.floor(Math.min(...levels) / levelStep));
  unit.UnitState = levels.every(Boolean) ? 1 : 0;
  for (const [index, id] of unitItems.entries()) {
    const item = unit.UnitItems.getOrCreate(id, { ID: id });
    item.Level = levels[index];
    item.LevelNeed = Math.min(maxLevel, unit.UnitLevel + 1) * levelStep;
  }
}

function updateBond(
  { GloopManager, CollectionMgr }: GamePlayer,
  { ID, GloopIds, MaxLevel, LevelNeed }: Bond,
) {
  const gloops = GloopIds.flatMap((id) => GloopManager.get(id) ?? []);
  if (gloops.length === 0) return;
  const bond = CollectionMgr.GloopUnits.getOrCreate(ID, { UnitID: ID, CurLevel: 0 });
  bond.GloopCount = gloops.length;
  bond.TotalLevel = gloops.reduce((sum, { Level }) => sum + Level, 0);
  const reachedLevel = LevelNeed.filter((needed) => bond.TotalLevel >= needed).length;
  bond.CanToLevel = gloops.length < GloopIds.length ? 0 : Math.min(MaxLevel, reachedLevel);
}

/** Returns the bonuses at a level. Each level adds the same amount. */
const getBonusesAt = (text: string, level: number) =>
  parseBonuses(text).map((bonus) => ({ ...bonus, value: bonus.value * level }));

export function bonuses({ CollectionMgr }: GamePlayer): Bonus[] {
  const { EquipUnits, SkillUnits, PartnerUnits, WingUnits, GloopUnits } = CollectionMgr;
  const units = [EquipUnits, SkillUnits, PartnerUnits, WingUnits].flatMap((map) => map.values());
  return [
    ...units.flatMap(({ UnitID, UnitLevel }) =>
      getBonusesAt(tables.CollectionConfigData.getField(UnitID, "attribute") ?? "", UnitLevel),
    ),
    ...GloopUnits.values().flatMap(({ UnitID, CurLevel }) =>
      getBonusesAt(tables.FettersConfigData.getField(UnitID, "Attribute") ?? "", CurLevel),
    ),
  ];
}

function checkOpen(record: GamePlayer, keys: string[]) {
  if (!keys.every((key) => !key || isUnlocked(record, key))) throw new RequestError(Code.Locked);
}

export const handlers: Handlers = {
  /** Raises a collected unit by all levels that the player's items allow. */
  CollectionEnhance({ record }, { UnitID }) {
    const row = requireRow(tables.CollectionConfigData, UnitID);
    checkOpen(record, ["Guidebook", row.Unlock]);
    const unit = getMaps(record, row)[1].get(row.ID);
    if (!unit || unit.UnitLevelUp <= unit.UnitLevel) throw new RequestError(Code.TooFewItems);
    unit.UnitLevel = unit.UnitLevelUp;
  },

  GloopCollectionEnhance({ record }, { UnitID }) {
    const row = requireRow(tables.FettersConfigData, UnitID);
    checkOpen(record, ["Fetters", row.Unlock]);
    const bond = record.CollectionMgr.GloopUnits.get(row.ID);
    if (!bond || bond.CanToLevel <= bond.CurLevel) throw new RequestError(Code.TooFewItems);
    bond.CurLevel = bond.CanToLevel;
  },
};
