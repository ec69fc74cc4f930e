import type {
  ActingUnit,
  FightUnit,
  RunParams,
  SkillActionContext,
} from "#scripts/battle/definitions/battle_types";
import { FightLog } from "#scripts/battle/field/fight_log";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import type { NumberParam } from "./param_action";
import { readNumber } from "./read_arguments";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

const ALL_SKILLS = -1;
const WITH_ASSISTORS = 1;

class ClearCDAction extends SkillAction {
  private id!: NumberParam;

  override initAction(parser: StringParser) {
    this.id = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit) return 0;
    const skillId = this.id.getValue(unit, context, params);
    if (skillId !== ALL_SKILLS) {
      unit.clearSkillCooldown(skillId);
      return 0;
    }
    const skills = unit._player?.SkillManager?.takeEffectSkills;
    for (const { ID } of skills?.values() ?? [])
      if (ID !== AppConst.PlayerNormalAttckId) unit.clearSkillCooldown(ID);
    return 0;
  }
}

/** Returns the seconds by which a cooldown changes; undefined if the skill isn't cooling down. */
function getCooldownChange(unit: FightUnit, skillId: number, factor: number, seconds: number) {
  const skill = ConfigLoad.SkillData.getDataById(skillId);
  const end = unit._skill_cooldowns.get(skillId);
  if (!skill || end === undefined || end < unit._fight_field.getFiedTime()) return undefined;
  return (skill.CoolDown * factor) / 1000 + seconds;
}

class ChangeCDAction extends SkillAction {
  private id!: NumberParam;
  private factor!: NumberParam;
  private seconds!: NumberParam;
  private withAssistors!: NumberParam;

  override initAction(parser: StringParser) {
    this.id = readNumber(parser);
    this.factor = readNumber(parser);
    this.seconds = readNumber(parser);
    this.withAssistors = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit) return 0;
    const skillId = this.id.getValue(unit, context, params);
    const factor = this.factor.getValue(unit, context, params);
    const seconds = this.seconds.getValue(unit, context, params);
    const isForAll = this.withAssistors.getValue(unit, context, params) === WITH_ASSISTORS;
    for (const receiver of isForAll ? FightUtility.getBattlePlayerAndAssistors(unit) : [unit]) {
      const ownId = receiver === unit ? skillId : receiver._self_skill_id;
      const change = getCooldownChange(receiver, ownId, factor, seconds);
      if (change !== undefined) receiver.changeSkillCooldown(ownId, change);
    }
    return 0;
  }
}

class RandomChangeCDAction extends SkillAction {
  private count!: NumberParam;
  private factor!: NumberParam;
  private seconds!: NumberParam;

  override initAction(parser: StringParser) {
    this.count = readNumber(parser);
    this.factor = readNumber(parser);
    this.seconds = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit) return 0;
    const count = this.count.getValue(unit, context, params);
    const factor = this.factor.getValue(unit, context, params);
    const seconds = this.seconds.getValue(unit, context, params);
    if (count <= 0) return 0;
    const receivers = FightUtility.getBattlePlayerAndAssistors(unit);
    while (receivers.length > count) {
      // Depending on the number of units, some units are slightly more likely to be removed. Fights depend on
      // this, so don't correct it.
      const drawn = unit._fight_field._rand.RandRange(0, 5 * (receivers.length - 1));
      receivers.splice(drawn % receivers.length, 1);
    }
    for (const receiver of receivers) {
      const { _self_skill_id: ownId, _unit_sid, _corp_id, _unit_id } = receiver;
      const change = getCooldownChange(receiver, ownId, factor, seconds);
      if (change === undefined) continue;
      FightLog.d("RandomChangeCD_unit_sid:", _unit_sid, _corp_id, _unit_id, change);
      receiver.changeSkillCooldown(ownId, change);
    }
    return 0;
  }
}

ActionRegistor.register({
  ClearCD: ClearCDAction,
  ChangeCD: ChangeCDAction,
  RandomChangeCD: RandomChangeCDAction,
});
