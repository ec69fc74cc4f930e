import { bigint, double, int, number, plainMap, record, string, uint } from "./record";

export class AttackBeginInfo extends record("AttackBeginInfo", {
  AttackId: int,
  SrcUnitId: int,
  ParentId: int,
  DestUnitId: int,
  SkillSid: int,
  ContextId: int,
}) {}

/** One hit in the record by which the server checks a fight. */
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
  /** The attacker's side. */
  CorpId: int,
  /** The part that struck back at the attacker. */
  DamageBack: double,
}) {}

/** Opens the record by which the server checks a fight. */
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
  /** The main line-up's gloops, joined by commas. */
  ExtendUnitIDs: string,
}) {}

/** Closes the record by which the server checks a fight. */
export class FieldEndInfo extends record("FieldEndInfo", {
  FightId: int,
  EndTime: bigint,
  AttackValue: bigint,
  MissProp: double,
  /** Shortest cool-down that the own side got, in milliseconds, by skill. */
  MinSkillCDs: plainMap,
}) {}

export class RecoverHpInfo extends record("RecoverHpInfo", {
  UnitId: int,
  HpValue: double,
}) {}

export class UnitDeadInfo extends record("UnitDeadInfo", {
  UnitId: int,
}) {}
