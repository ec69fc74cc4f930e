import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type { ActingUnit, FightUnit } from "#scripts/battle/definitions/battle_types";
import type { FightPropName } from "#scripts/battle/definitions/fight_enum";
import { SkillEffectName } from "#scripts/battle/definitions/skill_enum";

/** Returns the sum of what the unit's skills add to a value, for the given skill group and for all skills. */
export function getSkillEffect(unit: FightUnit, group: number | undefined, effect: SkillEffectName) {
  const values = unit._props.SkillValueManager;
  const ownValue = group === undefined ? undefined : values.get(10 * group + effect);
  const all = values.get(-effect - 1);
  return { per: (ownValue?.Per || 0) + (all?.Per || 0), abs: (ownValue?.Abs || 0) + (all?.Abs || 0) };
}

const effectsByProp = SkillEffectName as unknown as Readonly<Record<string, SkillEffectName | undefined>>;

/**
 * Returns the value of a property with the changes by skills. Pass `skill` to include changes that only apply
 * to its group.
 */
export function getModifiedFightProp(unit: FightUnit, name: FightPropName, skill?: SkillDataConfig): number {
  const prop = unit._props[name] || 0;
  const effect = effectsByProp[name];
  if (effect === undefined) return prop;
  const { per, abs } = getSkillEffect(unit, skill?.GroupID, effect);
  return prop * (1 + per) + abs;
}

/** Returns the factor for healing that the unit receives. */
export function getModifiedRecoverAddonProp(unit: ActingUnit, skill?: SkillDataConfig): number {
  return unit ? Math.max(0, 1 + getModifiedFightProp(unit, "RecoverAddonProp", skill)) : 1;
}
