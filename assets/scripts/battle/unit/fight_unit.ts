import { notifyView } from "#scripts/battle/client/client_callback";
import { propRegistMap, type RegisteredProp } from "#scripts/battle/client/prop_regist_map";
import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { EDeathState, EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import { EEventType, SkillEffectName, UnitAttackState } from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { FightProps, SkillValue } from "#scripts/entity/fight_props";
import { getPlayerProp, getPropAreas } from "#scripts/entity/player_props";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { FightUnitPartners } from "./fight_unit_partners";
import { getSeniorWingKey } from "./gloop_skills";
import { getModifiedFightProp, getSkillEffect } from "./modified_props";
import type { MarkEvents } from "./skill_event_marker";

const { MultiAreaSize, SpecialMultiArea, MultiplyProp, MonsterType, MainFieldType } = AppConst;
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
  return (MultiplyProp as readonly string[]).includes(name) ? value * (1 + bonus) : value + bonus;
}

/** Returns the name of the bonus that applies to a property. Recovery uses the bonus of health. */
export const getBonusName = (name: string) => (name === "RecoverProp" ? "HpProp" : name);

/** A fighter: a gloop with its player's record, a pet, a monster or a building. */
export class FightUnit extends FightUnitPartners {
  _unit_id = -1;
  /** ID in the unit table. */
  _unit_sid = -1;
  _corp_id: number = AppConst.CorpType.Self;
  _respossibility = EUnitResponsibility.EUnit_Normal;
  /** Unit ID of a pet's owner; -1 for all other units. */
  _owner_unit_id = -1;
  _partner_id = -1;
  _partner_idx = -1;
  /** A pet's attack as a share of its owner's, by the pet's level. */
  partnerShare = 0;
  _player: battle.GamePlayer | null = null;
  _unit_controller: battle.UnitController | null = null;
  readonly _props = new FightProps();
  /**
   * Factors that scripts currently apply to properties, by the property's name. They are applied again when a
   * property is recalculated during a fight.
   */
  readonly propFactors = new Map<string, number>();
  _next_attack_time = 0;
  _attack_context_id = 0;
  _damage_begin = false;
  _first_attack = 0;
  _kill_count = 0;
  _started = false;
  _unit_start_time = 0;
  /** Event marks to be copied to the unit's next controller. */
  _event_marker_bak: MarkEvents | null = null;
  _wingGroupId = 0;
  _mountId = 0;
  _wingSeniorId = 0;
  _fashionId = 0;

  constructor(public _fight_field: battle.FightField) {
    super();
  }

  // Set-up

  initFightUnit(
    controller: battle.UnitController,
    unitSid: number,
    unitId: number,
    corp: number,
    player: battle.GamePlayer | null,
    role = EUnitResponsibility.EUnit_Normal,
  ) {
    this._unit_sid = unitSid;
    this._corp_id = corp;
    this._respossibility = role;
    this._unit_id = unitId;
    this._attack_context_id = 0;
    this._unit_controller = controller;
    controller._unit = this;
    if (this._event_marker_bak) {
      controller._event_marker?.cloneEvents(this._event_marker_bak);
      this._event_marker_bak = null;
    }
    this._skill_handler.initSkillHandlerContainer(this._fight_field);
    this._unit_dead_state = EDeathState.EUnit_Alive;
    this._overflow_dmg = 0;
    if (player) this.initGamePlayerUnit(player, unitSid);
    else controller.updateFightProp();
    this._props.CorpId = corp;
  }

  initGamePlayerUnit(player: battle.GamePlayer, gloopId: number) {
    this._props.UnitId = this._unit_id;
    this._props.PlayerUid = player.PlayerUid;
    this._player = player;
    this.initFightPropValueByLocal(player, gloopId);
    this._wingGroupId = Number(player.WingsManager?.GloopToWing.get(gloopId)) || 0;
    this._mountId = this.isBattleBlop() ? player.MountMgr?.BattleMountId || 0 : 0;
    this._wingSeniorId = this.isActor() ? 0 : getSeniorWingKey(player, this._wingGroupId);
    this._self_skill_id = this.getSelfSkillId(gloopId);
    if (!this._self_skill_id) return;
    const cooldownChange = -this._props.GloopSkillCDProp;
    // Pass the new amount as the old one, too, so that the effect isn't added twice if the gloop is set up
    // again.
    const group = Math.floor(this._self_skill_id / 1000);
    this.setSkillEffect(group, SkillEffectName.CoolDown, cooldownChange, 0, cooldownChange, 0);
    Object.assign(player, { _old_blopSkillCD: this._props.GloopSkillCDProp });
  }

  initFightPropValueByLocal(player: battle.GamePlayer, gloopId: number) {
    const areas = this.getBlopBattleAddPropWithArea(player, gloopId);
    const getValue = (name: string) => this.calcFightPropValue(name, player, areas);
    const props = this._props;
    props.AttackValue = getValue("AttackProp") || MIN_ATTACK;
    this.copyPlayerProps(getValue);
    props.MoveSpeed = getValue("MoveSpeedProp");
    props.HpProp = getValue("HpProp");
    props.SkillCD = getValue("SkillCDProp");
    props.Hp ||= getModifiedFightProp(this, "HpProp");
    props.RecoverProp = getValue("RecoverProp");
    this.copyRegisteredProps(getValue);
  }

  /** Sets the properties that are calculated in the same way for all kinds of gloops. */
  protected copyPlayerProps(getValue: (name: string) => number) {
    Object.assign(this._props, {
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

  protected copyRegisteredProps(getValue: (name: string) => number) {
    const props = this._props;
    for (const name of Object.keys(propRegistMap)) toNumbers(props)[name] = getValue(name);
    props.LuckyCritDmgProp = 1;
    if (props.CritDmgProp >= 1) props.CritDmgProp *= props.CritExtProp || 1;
  }

  calcFightPropValueByLocal(name: string, player: battle.GamePlayer, gloopId: number): number {
    return this.calcFightPropValue(name, player, this.getBlopBattleAddPropWithArea(player, gloopId));
  }

  calcFightPropValue(name: string, player: battle.GamePlayer, overrides: AreaOverrides = {}): number {
    const prop = getPlayerProp(player, name);
    if (!prop) {
      FightLog.e(`========================calcFightPropValue Unknown propName =>${name}`);
      return 0;
    }
    const areas = getPropAreas(player, name);
    let value = prop.BaseVal;
    for (let area = 0; area < MultiAreaSize; area++) {
      const areaOverrides = overrides[area];
      value = applyArea(
        name,
        value,
        areaOverrides ? areaOverrides[getBonusName(name)] || 0 : Number(areas?.get(area)) || 0,
      );
    }
    return value + (prop.Delta || 0);
  }

  /** Returns the bonuses of the gloop's artifact, which replace those in the player's record. */
  getBlopBattleAddPropWithArea(player: battle.GamePlayer, gloopId: number): AreaOverrides {
    return { [SpecialMultiArea.GloopBattle]: this.getGloopBattleAddProps(player, gloopId) };
  }

  getGloopBattleAddProps(
    player: battle.GamePlayer | null,
    gloopId: number,
  ): Readonly<Record<string, number>> {
    const gloop = gloopId > 0 ? player?.GloopManager?.get(gloopId) : undefined;
    const artifacts = player?.ArtifactManager;
    if (!gloop || !artifacts || !(gloop.ArtifactId > 0)) return {};
    if (gloop.AwakenArtifact > 0)
      return artifacts.AwakenArtifacts.get(gloop.ArtifactId)
        ? ConfigLoad.ArtifactAwakeConfigData.getBattleAddProps(gloop.AwakenArtifact)
        : {};
    return artifacts.Artifacts.get(gloop.ArtifactId)
      ? ConfigLoad.ArtifactConfigData.getBattleAddProps(gloop.ArtifactId)
      : {};
  }

  /** Sets the properties of a pet or a monster, which have no player record. */
  initFightProp(numbers: Readonly<Numbers>) {
    if (!numbers) return;
    const props = this._props;
    Object.assign(props, {
      UnitId: this._unit_id,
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
    this.changeFightPro(numbers);
    props.Hp = getModifiedFightProp(this, "HpProp");
  }

  changeFightPro(numbers: Readonly<Numbers>) {
    Object.assign(this._props, {
      MoveSpeed: numbers.moveSpeed ?? 1,
      AttackValue: numbers.attack ?? 1000,
      HpProp: numbers.hp ?? 1000,
      AttackSpeed: numbers.as ?? 1,
      CritProp: numbers.crit ?? 0,
      CritDmgProp: numbers.critDmg ?? 0,
    });
  }

  changeFightProp(name: string, value: number) {
    toNumbers(this._props)[name] = value;
    notifyView("UnitChangeProp", this, name, value);
  }

  // Effects of skills on properties

  /**
   * Changes what skills add to one of the unit's values: adds the new amounts, and subtracts the old ones.
   * Group -1 stands for all skills.
   */
  setSkillEffect(group: number, effect: SkillEffectName, per: number, abs: number, oldPer = 0, oldAbs = 0) {
    const key = group === -1 ? -effect - 1 : 10 * group + effect;
    const values = this._props.SkillValueManager;
    const existing = values.get(key);
    if (existing) {
      existing.Per += per - oldPer;
      existing.Abs += abs - oldAbs;
      return;
    }
    const value = new SkillValue();
    Object.assign(value, { SkillGroupId: key, ValueName: effect, Per: per, Abs: abs });
    values.add(key, value);
  }

  getModifiedMissProp(skill: SkillDataConfig): number {
    const { per, abs } = getSkillEffect(this, skill.GroupID, SkillEffectName.MissProp);
    return (this._props.MissProp || 0) * (1 + per) + abs;
  }

  // Queries

  isPartner() {
    return this._owner_unit_id !== -1;
  }

  isPlayer() {
    return this._player !== null;
  }

  isAssistor() {
    return this.isPlayer() && this._respossibility === EUnitResponsibility.EUnit_Assist;
  }

  isActor() {
    return this.isPlayer() && this._respossibility === EUnitResponsibility.EUnit_Act;
  }

  isBattleBlop() {
    const isGloop = ConfigLoad.GloopHandBookData.getDataById(this._unit_sid) !== undefined;
    return isGloop && this.isPlayer() && this._respossibility === EUnitResponsibility.EUnit_Normal;
  }

  isBoss() {
    return ConfigLoad.NpcAttributeData.getDataById(this._unit_sid)?.NPCType === MonsterType.Boss;
  }

  isSmall() {
    return ConfigLoad.NpcAttributeData.getDataById(this._unit_sid)?.NPCType === MonsterType.Small;
  }

  isFightUnit() {
    return true;
  }

  isCampUnit() {
    return false;
  }

  isAttacking() {
    const attack = this._fight_field.getUnitAttack(this._attack_context_id);
    return attack !== undefined && attack._attack_state !== UnitAttackState.ATTACKSTATE_NONE;
  }

  getPlayerBattleBlopId(player: battle.GamePlayer): number {
    return Number(player.LineupMgr?.get(MainFieldType)?.GloopIds.get(0)) || 0;
  }

  /** Whole seconds since the unit first started. */
  get fieldRunTimeSecs(): number {
    if (!this._unit_start_time) return 0;
    return Math.floor((this._fight_field.getFiedTime() - this._unit_start_time) / 1000);
  }

  /** Copies the counters of skill scripts from the fallen gloop that this unit replaces. */
  copyCountIndex(other: battle.FightUnit) {
    const counts = other._props.CountIndex;
    for (const key of counts.keys()) {
      const count = counts.get(key);
      if (count) this._props.CountIndex.add(key, count);
    }
  }

  raiseEnterFight() {
    const entry = new GameEvent(EEventType.EEventType_EnterFight, this._unit_id, 0);
    this._fight_field._event_manager.raiseEvent(entry);
  }

  // Hooks for subclasses

  getDamagedHp() {
    return 0;
  }

  runMove(_position: number) {}

  getNextPos() {
    return 0;
  }

  ChangeHpProp() {}
}
