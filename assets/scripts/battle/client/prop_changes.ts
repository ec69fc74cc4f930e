import type * as battle from "#scripts/battle/definitions/battle_types";
import { SkillEffectName } from "#scripts/battle/definitions/skill_enum";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import type { GameObject } from "#scripts/entity/game_object";
import type { FightingPlayer } from "./client_base";
import { propRegistMap } from "./prop_regist_map";

type PropFunction = (holder: GameObject, before: number, now: number) => void;

interface Change {
  unit: battle.FightUnit;
  player: FightingPlayer;
  /** Stored value before the change. */
  before: number;
  /** Stored value after the change. */
  now: number;
  /** New value that the unit fights with. */
  value: number;
}

/**
 * How a change in a property is applied. `to`: the unit's property that gets the value. `partners`: whether
 * the unit's pets get the value, too. `apply`: anything else that the change requires.
 */
interface Rule {
  to?: string;
  partners?: boolean;
  apply?: (change: Change) => void;
}

function getPartners(unit: battle.FightUnit) {
  return (unit._unit_controller?._partner_list ?? []).filter((partner) => partner !== null);
}

/**
 * Adds the gained health to the current health as well, so that an upgrade doesn't leave the health bar less
 * full.
 */
function changeHealth({ unit, before, now, value }: Change) {
  unit._props.HpProp = value;
  const maxHp = getModifiedFightProp(unit, "HpProp");
  const { Hp } = unit._props;
  // Use the ratio of the stored values, because the unit's bonuses grow with them. A loss leaves 1 health,
  // because a living unit without health couldn't be hit.
  if (now > 0) unit.setHP(Math.max(Hp + (maxHp * (now - before)) / now, Math.min(Hp, 1)));
  unit._fight_field.recordUpgrade(unit, "HpProp", maxHp);
}

function changeAttack({ unit, before, now, value }: Change) {
  unit._props.AttackValue = value || 10;
  // Scale the attack of pets by the ratio of stored values, so that bonuses aren't applied again each time.
  for (const partner of getPartners(unit)) partner._props.AttackValue *= (now || 10) / (before || now || 10);
}

/**
 * Applies a change in critical damage. Recalculates `CritExtProp`, because the unit may still have the old
 * value.
 */
function changeCritDamage({ unit, player, before, now, value }: Change) {
  const extension = unit.calcFightPropValueByLocal("CritExtProp", player, unit._unit_sid);
  const damage = value >= 1 ? value * (extension || 1) : value;
  unit._props.CritDmgProp = damage;
  // Leave the pets as they are if the stored value is unchanged. In that case, an artifact has changed, which
  // only affects its gloop.
  if (now !== before) for (const partner of getPartners(unit)) partner._props.CritDmgProp = damage;
}

function changeOwnSkillCooldown({ unit, player, value }: Change) {
  const holder = player as { _old_blopSkillCD?: number };
  const before = holder._old_blopSkillCD ?? 0;
  // Keep the full value, including the artifact's bonus, because the next change has to undo exactly this
  // value.
  holder._old_blopSkillCD = value;
  unit._props.GloopSkillCDProp = value;
  unit._self_skill_id ||= unit.getSelfSkillId();
  if (!unit._self_skill_id) return;
  const group = Math.floor(unit._self_skill_id / 1000);
  unit.setSkillEffect(group, SkillEffectName.CoolDown, -value, 0, -before, 0);
}

const rules: Readonly<Record<string, Rule>> = {
  HpProp: { apply: changeHealth },
  AttackProp: { apply: changeAttack },
  RecoverProp: { to: "RecoverProp" },
  AttackSpeedProp: { to: "AttackSpeed" },
  CritProp: { to: "CritProp", partners: true },
  CritDmgProp: { apply: changeCritDamage },
  DoubleShotsProp: { to: "DoubleShotsProp" },
  TripleShotsProp: { to: "TripleShotsProp" },
  MultiShotsProp: { to: "MultiShotsProp" },
  MissProp: { to: "MissProp" },
  SkillDmgProp: { to: "SkillAddon" },
  BossDmgProp: { to: "BossDmgProp" },
  MoveSpeedProp: { to: "MoveSpeed" },
  SkillCDProp: { to: "SkillCD" },
  BaseAttackProp: { to: "BaseAttack" },
  PartnerDmgProp: { to: "PartnerDmg" },
  PartnerAtkSpeedProp: { to: "PartnerAtkSpeed", partners: true },
  GloopSkillCDProp: { apply: changeOwnSkillCooldown },
  ...Object.fromEntries(
    Object.entries(propRegistMap).map(([name, partners]) => [name, { to: name, partners }]),
  ),
};

/**
 * Returns the player whose property has changed. The holder is the player's record, or the manager for rarer
 * properties.
 */
function getPlayer(holder: GameObject): FightingPlayer | undefined {
  const found = "_fight_fields" in holder ? holder : holder._parent;
  return found as FightingPlayer | undefined;
}

function createPropFunction(name: string, { to, partners, apply }: Rule): PropFunction {
  return (holder, before, now) => {
    const player = getPlayer(holder);
    for (const field of Object.values(player?._fight_fields ?? {})) {
      const unit = [...field._units.values()].find((gloop) => gloop._props.PlayerUid === player?.PlayerUid);
      if (!unit || !player) continue;
      const value = unit.calcFightPropValueByLocal(name, player, unit._unit_sid);
      apply?.({ unit, player, before, now, value });
      if (!to) continue;
      for (const owner of partners ? [unit, ...getPartners(unit)] : [unit])
        (owner._props as unknown as Record<string, number>)[to] = value * (owner.propFactors.get(to) ?? 1);
    }
  };
}

export const fightPropChanges: readonly (readonly [string, PropFunction])[] = Object.entries(rules).map(
  ([name, rule]) => [name, createPropFunction(name, rule)] as const,
);

/**
 * Recalculates all properties that units fight with. Needed when an artifact has changed, because its bonus
 * is no part of the player's own properties.
 */
export function recalculateFightProps(player: GameObject) {
  for (const [, change] of fightPropChanges) change(player, 1, 1);
}
