import type * as battle from "#scripts/battle/definitions/battle_types";
import { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import type * as report from "#scripts/battle/definitions/fight_info";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import { GameEntity } from "#scripts/entity/game_entity";
import { DamageList } from "./damage_list";
import { FightField } from "./fight_field";

type Fields<Info extends report.FightInfo> = Omit<Info, "_type" | "_time_stamp">;

/**
 * A fight that is calculated without a screen, and then shown as a replay. Records all actions of its units
 * in the format of replays, and collects the statistics for the screen around the replay.
 */
export class ReportFightField extends FightField {
  /** Events of the current or last fight. */
  report: report.FightInfo[] = [];
  readonly damageList = new DamageList();

  override recordFightBegin() {
    this.report = [];
    this.writeEvent<report.FieldBeginInfo>(EFightInfo.EFightInfo_Begin, {
      _fight_id: this._fight_id,
      _start_time: this._start_time,
      _fight_duration: this._fight_time_duration,
      _fight_state_id: this._fight_controller?._cur_fight_controller_id ?? 0,
    });
  }

  /** Only reports the winner. A fight computed by the server needs no record for a check. */
  override recordFightFieldStage() {
    this.writeEvent<report.FightEndInfo>(EFightInfo.EFightInfo_FightEnd, { CorpID: this.reportedResult });
  }

  override recordAddUnit(unit: battle.FightUnit) {
    const player = unit._player;
    const isPartner = unit.isPartner();
    const mountId = unit._mountId;
    this.writeEvent<report.AddUnitInfo>(EFightInfo.EFightInfo_AddUnit, {
      UnitID: unit._unit_id,
      Pos: unit._cur_pos,
      UnitSid: unit._unit_sid,
      PlayerUid: unit._props.PlayerUid,
      props: getShownProps(unit),
      UnitRespossibility: unit._respossibility,
      ...(isPartner
        ? {
            IsParnter: 1,
            OwnerID: unit._owner_unit_id,
            ParnterID: unit._partner_id,
            ParnterIdx: unit._partner_idx,
          }
        : {}),
      ...(player
        ? {
            WingGroupId: unit._wingGroupId,
            WingSeniorId: unit._wingSeniorId,
            FashionId: player.GloopManager.get(unit._unit_sid)?.FashionId ?? 0,
            MountId: mountId,
            MountStar: player.MountMgr.MountSkins.get(mountId)?.Level ?? 0,
          }
        : {}),
    });
    this.damageList.addUnit(unit);
    this.writeInitialStates(unit);
  }

  override recordUnitDead({ _unit_id: UnitID }: battle.FightUnit) {
    this.writeEvent<report.UnitDeadInfo>(EFightInfo.EFightInfo_UnitDead, { UnitID });
  }

  override recordAttackBegin(attack: battle.UnitAttack, caster: battle.FightUnit, travel: number) {
    const SkillSid = attack._u_skill?._skill_sid ?? 0;
    this.writeEvent<report.AttackBeginInfo>(EFightInfo.EFightInfo_AttackBegin, {
      AttackId: attack._attack_id,
      SrcUnitID: caster._unit_id,
      ParentID: attack._parent_id,
      DestUnitId: attack._dest_unit_id,
      SkillSid,
      ContextId: attack._skill_context._context_id,
      TargetPos: attack._target_pos,
      Timer: travel,
      AttackCount: attack._attack_count,
      AreaParam: attack._area_param,
      SkinIdIdx: FightUtility.getAssignedSkillSkinIdx(SkillSid, caster),
    });
  }

  protected override reportHit(
    AttackId: number,
    AttackerId: number,
    ContextId: number,
    damage: battle.DamageInfo,
    SkillSid: number,
    StageId: number,
  ) {
    const attacker = this._units.get(AttackerId);
    const { _target_id: TargetId, _rdamage_sum: lostHealth, _damage_back: DamageBack } = damage;
    this.writeEvent<report.AttackDamageInfo>(EFightInfo.EFightInfo_Damage, {
      AttackId,
      StartTime: this.getFiedTime(),
      SkillSid,
      AttackerId,
      ContextId,
      TargetId,
      StageId,
      DamageSum: lostHealth,
      RDamageSum: lostHealth,
      DamageResult: damage._damage_result,
      AttackState: this._attacks.get(AttackId)?._attack_state ?? 0,
      PantertId: attacker?.isPartner() ? attacker._partner_id : -1,
      DamageBack,
      SkinIdIdx: FightUtility.getAssignedSkillSkinIdx(SkillSid, attacker),
    });
    this.damageList.addDamage(AttackerId, TargetId, lostHealth);
    if (DamageBack > 0) this.damageList.addDamage(TargetId, AttackerId, DamageBack);
  }

  override recordAttackState(
    UnitID: number,
    added: number,
    state: battle.SkillState,
    LeftTime = 0,
    Overlap = 1,
  ) {
    if (!added) this.shortenCooldown(UnitID, state);
    this.writeState(UnitID, state, added, LeftTime, Overlap);
  }

  override recordHPChange(unit: battle.FightUnit, Value: number) {
    this.writeEvent<report.HPChangeInfo>(EFightInfo.EFightInfo_HPChange, {
      UnitID: unit._unit_id,
      Value,
      FightLevel: this._fight_level,
      HPMax: getModifiedFightProp(unit, "HpProp"),
    });
  }

  override recordAddHpValue(
    { _unit_id: UnitID }: battle.FightUnit,
    Value: number,
    source?: battle.FightUnit,
  ) {
    const SrcUnitID = source?._unit_id ?? 0;
    this.writeEvent<report.AddHPInfo>(EFightInfo.EFightInfo_AddHpValue, { UnitID, Value, SrcUnitID });
    this.damageList.addHealing(SrcUnitID, Value);
  }

  override recordSkillCoolDown(
    { _unit_id: UnitID }: battle.FightUnit,
    SkillID: number,
    CD: number,
    Duration: number,
  ) {
    this.writeEvent<report.SkillCoolDown>(EFightInfo.EFightInfo_SkillCoolDown, {
      UnitID,
      SkillID,
      CD,
      Duration,
    });
  }

  /** Reports a cooldown of 0, because replays ignore the event for a cleared cooldown. */
  override recordClearSkillCooldown(unit: battle.FightUnit, skillId: number) {
    this.recordSkillCoolDown(unit, skillId, 0, 0);
  }

  override recordChangeCD({ _unit_id: UnitID }: battle.FightUnit, SkillID: number, value: number) {
    this.writeEvent<report.ChangeCoolDown>(EFightInfo.EFightInfo_ChangeCD, { UnitID, SkillID, value });
  }

  override recordFightUnitMove(unit: battle.FightUnit, Dir: number, EndPos: number) {
    this.writeEvent<report.UnitMoveInfo>(EFightInfo.EFightInfo_UnitMove, {
      UnitID: unit._unit_id,
      Dir,
      Speed: unit._props.MoveSpeed,
      CurPos: unit._cur_pos,
      EndPos,
    });
  }

  override recordUnitStopMove({ _unit_id: UnitID, _cur_pos: CurPos }: battle.FightUnit, Stopval: number) {
    this.writeEvent<report.UnitStopMove>(EFightInfo.EFightInfo_StopMove, { UnitID, Stopval, CurPos });
  }

  override recordPropChange({ _unit_id: UnitID }: battle.FightUnit, Name: string, Value: number) {
    this.writeEvent<report.PropChangeInfo>(EFightInfo.EFightInfo_PropChange, { UnitID, Name, Value });
  }

  override recordShowDmgHandler({ _unit_id: UnitID }: battle.FightUnit, Show: boolean) {
    this.writeEvent<report.ShowDmgHandler>(EFightInfo.EFightInfo_ShowDmgHandler, { UnitID, Show });
  }

  override recordDmgHandlerChange(unit: battle.FightUnit, SrcUnitID: number, type: number, change: number) {
    this.writeEvent<report.DmgHandlerChange>(EFightInfo.EFightInfo_DmgHandlerChange, {
      UnitID: unit._unit_id,
      SrcUnitID,
      Dmg: unit._props.DmgHandle.get(type) || 0,
      DmgMax: unit._props.DmgHandleMax.get(type) || 0,
      ChangeDmg: change,
    });
    if (change < 0 && SrcUnitID !== unit._unit_id)
      this.damageList.addDamage(SrcUnitID, unit._unit_id, -change);
  }

  override recordShowWords({ _unit_id: UnitID }: battle.FightUnit, Content: string) {
    this.writeEvent<report.ShowWords>(EFightInfo.EFightInfo_ShowWords, { UnitID, Content });
  }

  override recordBeatBack(
    { _unit_id: UnitID }: battle.FightUnit,
    SkillStateID: number,
    BackDis: number,
    BackTime: number,
  ) {
    this.writeEvent<report.BeatBack>(EFightInfo.EFightInfo_BeatBack, {
      UnitID,
      SkillStateID,
      BackDis,
      BackTime,
    });
  }

  override recordRoleRun({ _unit_id: UnitID }: battle.FightUnit, Speed: number) {
    this.writeEvent<report.RoleRun>(EFightInfo.EFightInfo_RoleRun, { UnitID, Speed });
  }

  /** Writes the states and shields that the unit already had before the fight. */
  private writeInitialStates(unit: battle.FightUnit) {
    const now = this.getFiedTime();
    for (const state of unit._unit_states) {
      const left = state._state_end_time < 0 ? -1 : state._state_end_time - now;
      this.writeState(unit._unit_id, state, 1, left, 1);
    }
    if (!unit._damage_handler) return;
    this.recordShowDmgHandler(unit, true);
    this.recordDmgHandlerChange(unit, unit._unit_id, unit._damage_handler._dmg_type, 0);
  }

  private writeState(
    UnitID: number,
    state: battle.SkillState,
    Remove: number,
    LeftTime: number,
    Overlap: number,
  ) {
    this.writeEvent<report.AddStateInfo>(EFightInfo.EFightInfo_AddState, {
      UnitID,
      StateID: state._skill_state_id,
      StateSID: state._state_sid,
      LeftTime,
      Remove,
      SrcID: state._source_id,
      SrcSkillID: state._src_skill_sid,
      Overlap,
    });
  }

  private writeEvent<Info extends report.FightInfo>(_type: Info["_type"], fields: Fields<Info>) {
    // Skip effects from before the start of the fight. They are written with their units.
    if (this.report.length === 0 && _type !== EFightInfo.EFightInfo_Begin) return;
    this.report.push({ _type, _time_stamp: this.getFiedTime(), ...fields } as Info);
  }
}

/** Returns the few properties that a replay needs. The maximum health includes changes by skills. */
function getShownProps(unit: battle.FightUnit) {
  const { PlayerUid, UnitSid, UnitId, OwnerId, MoveSpeed, Hp } = unit._props;
  const shownProps = new GameEntity.FightProps();
  Object.assign(shownProps, { PlayerUid, UnitSid, UnitId, OwnerId, MoveSpeed, Hp });
  shownProps.CorpId = unit._corp_id;
  shownProps.HpProp = getModifiedFightProp(unit, "HpProp");
  return shownProps.MsgWriteAll();
}
