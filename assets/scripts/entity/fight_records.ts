import { bigint, double, int, number, plainMap, record, string, uint } from "./record";

export class AttackBeginInfo extends record("AttackBeginInfo", {
  AttackId: int,
  SrcUnitId: int,
  ParentId: int,
  DestUnitId: int,
  SkillSid: int,
  ContextId: int,
}) {}

/** A hit in the report that the client sends to the server after a fight. */
export class AttackDamageInfo extends record("AttackDamageInfo", {
  AttackId: int,
  FightId: int,
  StartTime: number,
  AttackerId: int,
  SkillSid: int,
  ContextId: int,
  TargetId: int,
  StageId: int,
  DamageSum: double,
  DamageResult: int,
  AttackState: int,
  DamageContent: bigint,
  PantertId: int,
  /** Side of the attacker. */
  CorpId: int,
  /** Damage reflected to the attacker. */
  DamageBack: double,
}) {}

/** Start of the report that the client sends to the server after a fight. */
export class FieldBeginInfo extends record("FieldBeginInfo", {
  FightId: int,
  StartTime: number,
  RandomSeed: uint,
  AttackValue: bigint,
  UnitID: int,
  MonsterID: int,
  MonsterAttack: double,
  MonsterHp: double,
  FightLevel: int,
  MissProp: double,
  /** Gloops of the main line-up, separated by commas. */
  ExtendUnitIDs: string,
}) {}

/** End of the report that the client sends to the server after a fight. */
export class FieldEndInfo extends record("FieldEndInfo", {
  FightId: int,
  EndTime: bigint,
  AttackValue: bigint,
  MissProp: double,
  /** Shortest cooldown of the player's side in milliseconds, by skill ID. */
  MinSkillCDs: plainMap,
}) {}

export class RecoverHpInfo extends record("RecoverHpInfo", {
  UnitId: int,
  HpValue: double,
}) {}

export class UnitDeadInfo extends record("UnitDeadInfo", {
  UnitId: int,
}) {}
