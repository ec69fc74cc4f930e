import { propRegistMap, type RegisteredProp } from "#scripts/battle/client/prop_regist_map";
import type { FightProps } from "#scripts/entity/fight_props";
import type { GameMap } from "#scripts/entity/game_map";
import { AppConst } from "#scripts/protocol/app_const";

/** Minimum share of a skill's cooldown that remains after the bonuses of one area, see `AreaOverrides`. */
const MIN_COOLDOWN_SHARE = 0.2;
export const MIN_ATTACK = 10;

/**
 * Bonuses that replace those in the player's record, by area, then by property. Bonuses of the same area are
 * added up before they apply to the property.
 */
export type AreaOverrides = Readonly<Record<number, Readonly<Record<string, number>> | undefined>>;
type Numbers = Record<string, number>;

const toNumbers = (props: FightProps) => props as unknown as Numbers;

/** Applies the bonus of one area to a property's value. */
export function applyArea(name: string, value: number, bonus: number) {
  if (name === "SkillCDProp") return value * Math.max(1 - bonus, MIN_COOLDOWN_SHARE);
  return (AppConst.MultiplyProp as readonly string[]).includes(name) ? value * (1 + bonus) : value + bonus;
}

/** Returns the name of the bonus that applies to a property. Recovery uses the bonus of health. */
export const getBonusName = (name: string) => (name === "RecoverProp" ? "HpProp" : name);

/** Applies the bonuses of all areas to a property's value. */
export function applyAreas(
  name: string,
  baseValue: number,
  bonuses: GameMap | undefined,
  overrides: AreaOverrides,
) {
  let value = baseValue;
  for (let area = 0; area < AppConst.MultiAreaSize; area++) {
    const areaOverrides = overrides[area];
    const bonus = areaOverrides ? areaOverrides[getBonusName(name)] : Number(bonuses?.get(area));
    value = applyArea(name, value, bonus || 0);
  }
  return value;
}

/** Sets the properties that are calculated in the same way for all kinds of gloops. */
export function copyPlayerProps(props: FightProps, getValue: (name: string) => number) {
  Object.assign(props, {
    AttackSpeed: getValue("AttackSpeedProp"),
    CritDmgProp: getValue("CritDmgProp"),
    CritProp: getValue("CritProp"),
    MissProp: getValue("MissProp"),
    DoubleShotsProp: getValue("DoubleShotsProp"),
    TripleShotsProp: getValue("TripleShotsProp"),
    BaseAttack: getValue("BaseAttackProp"),
    SkillAddon: getValue("SkillDmgProp"),
    BossDmgProp: getValue("BossDmgProp"),
    PartnerDmg: getValue("PartnerDmgProp"),
    PartnerAtkSpeed: getValue("PartnerAtkSpeedProp"),
    MultiShotsProp: getValue("MultiShotsProp"),
    GloopSkillCDProp: getValue("GloopSkillCDProp"),
  });
}

export function copyRegisteredProps(props: FightProps, getValue: (name: string) => number) {
  for (const name of Object.keys(propRegistMap)) toNumbers(props)[name] = getValue(name);
  props.LuckyCritDmgProp = 1;
  if (props.CritDmgProp >= 1) props.CritDmgProp *= props.CritExtProp || 1;
}

/** Sets the properties of a unit without a player record: the given ones, and defaults for the others. */
export function setPropsWithoutPlayer(props: FightProps, numbers: Readonly<Numbers>) {
  Object.assign(props, {
    PlayerUid: -1,
    AttackValue: 5,
    AttackSpeed: 1,
    MoveSpeed: 1,
    CritProp: 0,
    CritDmgProp: 0,
    MissProp: 0,
    SkillCD: 1,
    BaseAttack: 1,
    SkillAddon: 1,
    BossDmgProp: 1,
    PartnerDmg: 1,
    MultiShotsProp: 0,
    CritExtProp: 0,
    LuckyCritDmgProp: 1,
    PartnerNormalDmgProp: 1,
  });
  for (const name of Object.keys(propRegistMap) as RegisteredProp[])
    if (numbers[name] !== undefined) toNumbers(props)[name] = numbers[name];
  props.TakeNormalAttackDmgProp = 1;
}
