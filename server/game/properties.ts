import type { GamePlayer } from "#scripts/entity/game_player";
import type { GamePlayerProp } from "#scripts/entity/player_prop_records";
import { getPlayerProp, getPropAreas, playerFields } from "#scripts/entity/player_props";
import { getRecordClass } from "#scripts/entity/record_class";
import { AppConst } from "#scripts/protocol/app_const";
import type { Bonus } from "./bonus";
import { tables } from "./tables";

/** Start values of properties that have no level. All other such properties start with 0. */
const START_VALUES: Record<string, number> = {
  MoveSpeedProp: 2,
  CritExtProp: 1,
  SkillCDProp: 1,
  BossDmgProp: 1,
  NormalDmgProp: 1,
  BaseAttackProp: 1,
  AdvancedBaseAttackProp: 1,
  TakeNormalAttackDmgProp: 1,
  SkillDmgProp: 1,
  BagSkillDmgProp: 1,
  PartnerDmgProp: 1,
  PartnerNormalDmgProp: 1,
};

export const propertyNames = [...playerFields, ...getRecordClass("GameOtherPropMgr").fields]
  .filter((field) => field.element === "GamePlayerProp")
  .map((field) => field._prop_name)
  // `CritExtProp` comes first, because the critical damage is multiplied by it.
  .sort((a, b) => Number(b === "CritExtProp") - Number(a === "CritExtProp"));

export const isUpgradable = (name: string) => tables.MainPlayerData.getPropMaxLevel(name) > 0;

export const getPropValue = (record: GamePlayer, name: string) => getPlayerProp(record, name)?.Value ?? 0;

/** Computes all properties from their levels and these bonuses. */
export function refreshProperties(record: GamePlayer, bonuses: readonly Bonus[]) {
  const properties = propertyNames.map(
    (name) => [name, getPlayerProp(record, name) as GamePlayerProp] as const,
  );
  for (const [name, prop] of properties)
    setAreas(prop, sumByArea(bonuses.filter((bonus) => bonus.prop === name)));
  for (const [name, prop] of properties) {
    prop.BaseVal = isUpgradable(name)
      ? tables.MainPlayerData.getPropValue(name, prop.Level)
      : (START_VALUES[name] ?? 0);
    prop.Value = computeValue(record, name, prop);
  }
}

/** Recalculates the values of all properties from their base values and areas. */
export function refreshValues(record: GamePlayer) {
  for (const name of propertyNames) {
    const prop = getPlayerProp(record, name);
    if (prop) prop.Value = computeValue(record, name, prop);
  }
}

function sumByArea(bonuses: readonly Bonus[]) {
  const sums = new Map<number, number>();
  for (const { area, value } of bonuses) if (value) sums.set(area, (sums.get(area) ?? 0) + value);
  return sums;
}

function setAreas({ MultiArea }: GamePlayerProp, areas: Map<number, number>) {
  for (const area of MultiArea.keys()) if (!areas.has(Number(area))) MultiArea.remove(area);
  for (const [area, value] of areas) MultiArea.add(area, value);
}

/** Computes a value exactly as the client does. The hall logs an error if the results differ. */
function computeValue(record: GamePlayer, name: string, { BaseVal, Delta }: GamePlayerProp) {
  let value = BaseVal;
  for (const bonus of getPropAreas(record, name)?.values() ?? []) {
    if (name === "SkillCDProp") value *= Math.max(1 - bonus, 0.2);
    else if (AppConst.MultiplyProp.includes(name)) value *= 1 + bonus;
    else value += bonus;
  }
  value += Delta;
  return name === "CritDmgProp" ? value * Math.max(1, getPropValue(record, "CritExtProp")) : value;
}
