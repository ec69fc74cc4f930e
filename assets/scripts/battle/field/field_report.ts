import { ClientCallBack } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/facts/battle_types";

/** Told of everything that units and attacks do. A field that writes a report of its fight overrides these. */
export abstract class FieldReport {
  recordAttackBegin(..._details: unknown[]) {}
  recordUnitDead(..._details: unknown[]) {}
  recordAddUnit(..._details: unknown[]) {}
  recordHPChange(..._details: unknown[]) {}
  recordAddHpValue(..._details: unknown[]) {}
  recordClearSkillCooldown(..._details: unknown[]) {}
  recordSkillCoolDown(..._details: unknown[]) {}
  recordFightUnitMove(..._details: unknown[]) {}
  recordUnitStopMove(..._details: unknown[]) {}
  recordPropChange(..._details: unknown[]) {}
  recordChangeCD(..._details: unknown[]) {}
  recordShowDmgHandler(..._details: unknown[]) {}
  recordDmgHandlerChange(..._details: unknown[]) {}
  recordShowWords(..._details: unknown[]) {}
  recordBeatBack(..._details: unknown[]) {}
  recordRoleRun(..._details: unknown[]) {}
  recordUpgrade(..._details: unknown[]) {}
  recordRecordHp(..._details: unknown[]) {}
  recordStateFailed(..._details: unknown[]) {}
  setHeroDamage(..._details: unknown[]) {}
  setHeroHeal(..._details: unknown[]) {}
  setHeroKill(..._details: unknown[]) {}

  recordAttackFailed(
    unit: battle.FightUnit,
    _attackId: number,
    context: battle.SkillActionContext | null,
    code: number,
  ) {
    ClientCallBack.client_recall("AttackFailed", 1, unit._unit_id, context?._context_id ?? 0, code);
  }
}
