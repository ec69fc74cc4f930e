import { bigint, double, int, mapOf, plainMap, record } from "./record";

/**
 * What skills currently add to one value of a unit, such as its cooldowns. `SkillEffectName` lists these
 * values.
 */
export class SkillValue extends record("SkillValue", {
  /** The key of this entry in its map, despite the name. */
  SkillGroupId: int,
  ValueName: int,
  /** Sum of the relative bonuses, as fractions. */
  Per: double,
  Abs: double,
}) {}

/** All numbers that a unit fights with. */
export class FightProps extends record("FightProps", {
  /** -1 unless the unit is a player's gloop. */
  PlayerUid: bigint,
  UnitSid: int,
  /** For a pet, the unit ID of its gloop. -1 for all other units. */
  OwnerId: int,
  UnitId: int,
  AttackValue: double,
  /** Current health. */
  Hp: double,
  /** Maximum health. */
  HpProp: double,
  RecoverProp: double,
  AttackSpeed: double,
  CritProp: double,
  CritDmgProp: double,
  DoubleShotsProp: double,
  TripleShotsProp: double,
  MultiShotsProp: double,
  MissProp: double,
  SkillAddon: double,
  BossDmgProp: double,
  MoveSpeed: double,
  /** Bit n is set while control flag n is in effect. */
  ControlFlag: bigint,
  CorpId: int,
  /**
   * Changes to skills. The key is 10 × skill group + `SkillEffectName` for one group, and
   * -(`SkillEffectName` + 1) for all skills.
   */
  SkillValueManager: mapOf("SkillValue"),
  SkillCD: double,
  /** Counters of skill scripts, by ID. */
  CountIndex: plainMap,
  BaseAttack: double,
  PartnerDmg: double,
  PartnerAtkSpeed: double,
  CritExtProp: double,
  AttackRangeProp: double,
  FireDmgProp: double,
  IceDmgProp: double,
  PoisonDmgProp: double,
  BloodDmgProp: double,
  LightDmgProp: double,
  ShadowDmgProp: double,
  NormalDmgProp: double,
  IncreasedDmgProp: double,
  DecreasedDmgProp: double,
  BackDmgProp: double,
  LuckyCritProp: double,
  GloopSkillCDProp: double,
  /** Maximum capacity of the shields, by damage type. */
  DmgHandleMax: plainMap,
  /** Remaining capacity of the shields, by damage type. */
  DmgHandle: plainMap,
  /** Numbers that skill scripts have stored, by ID. */
  NumberStorage: plainMap,
  AntiCritProp: double,
  HitRateProp: double,
  /** Bit n is set while the unit has immunity n. */
  ImmuneFlag: bigint,
  AbsorbHpProp: double,
  /** Further counters of skill scripts, by ID. */
  CountIndex2: plainMap,
  IncreasedDmgPVPProp: double,
  DecreasedDmgPVPProp: double,
  IncreasedDmgPVEProp: double,
  DecreasedDmgPVEProp: double,
  LuckyCritDmgProp: double,
  ParryProp: double,
  FinalIncreasedDmgProp: double,
  FinalDecreasedDmgProp: double,
  AccuracyProp: double,
  TakeNormalAttackDmgProp: double,
  AdvancedBaseAttackProp: double,
  BagSkillDmgProp: double,
  PartnerNormalDmgProp: double,
  DmgHandlerProp: double,
  GloopSkillDmgInProp: double,
  GloopSkillDmgDeProp: double,
  AntiAbsorbHpProp: double,
  AntiBackDmgProp: double,
  AntiLuckyCritProp: double,
  AntiStunProp: double,
  AntiFlyProp: double,
  AntiFrozenProp: double,
  AntiBlindingProp: double,
  AntiSilenceProp: double,
  AntiAllStateTypeProp: double,
  StunDurantionProp: double,
  FlyDurationProp: double,
  FrozenDurationProp: double,
  BlindingDurationProp: double,
  SilenceDurationProp: double,
  AllStateTypeDurationProp: double,
  RecoverAddonProp: double,
}) {}

export class SkillValueManager extends record("SkillValueManager", {}) {}
