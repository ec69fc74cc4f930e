import { ClientBase } from "#scripts/battle/client/client_base";
import { notifyView } from "#scripts/battle/client/client_callback";
import type { FightField, FightUnit as Unit } from "#scripts/battle/definitions/battle_types";
import { WALKING } from "#scripts/battle/definitions/fight_const";
import { EFightInfo, EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import type {
  AddUnitInfo,
  AttackDamageInfo,
  FightInfo,
  UnitInfo,
} from "#scripts/battle/definitions/fight_info";
import { ESkillResult } from "#scripts/battle/definitions/skill_enum";
import { type BattleHandler, createTimeOutHandler } from "#scripts/battle/skill_script/game_event_manager";
import { FightUnit } from "#scripts/battle/unit/fight_unit";
import { Log } from "#scripts/client_core/reports/log";
import type { FightProps } from "#scripts/entity/fight_props";
import { GamePlayer } from "#scripts/entity/game_player";
import { AppConst } from "#scripts/protocol/app_const";

const TAG = "[ReplayFight]";
const RUN_SPEED = 10;

/** Plays back a fight with the same events as a fight on this device. */
export class ReplayFight {
  _now_index = 0;
  /** Undefined, because a replay has no field that could be looked up by ID. */
  _fight_id: number | undefined = undefined;
  _fight_level = 0;
  readonly _units = new Map<number, Unit>();
  _event_handler: BattleHandler | undefined = undefined;
  /** When the replay was created, in milliseconds of the battle logic's clock. */
  readonly _time = ClientBase._time_now;

  constructor(readonly _fight_info: readonly FightInfo[]) {}

  getCurInfo(): FightInfo | undefined {
    return this._fight_info[this._now_index];
  }

  /** Plays the next event. Returns false if there is none. */
  playFightInfo() {
    const info = this.getCurInfo();
    if (!info) return false;
    // Advance first, because a listener may already start the next replay.
    const isLast = info._type === EFightInfo.EFightInfo_FightEnd;
    this._now_index = isLast ? this._fight_info.length : this._now_index + 1;
    this.play(info);
    return true;
  }

  private play(info: FightInfo) {
    switch (info._type) {
      case EFightInfo.EFightInfo_Begin:
        return notifyView("fightBegin", info._fight_id, info._fight_state_id, info._fight_duration);
      case EFightInfo.EFightInfo_AddUnit:
        return notifyView("AddUnit", this.addUnit(info));
      case EFightInfo.EFightInfo_Damage:
        return this.playDamage(info);
      case EFightInfo.EFightInfo_SkillCoolDown:
        return notifyView("SkillCooldown", info.UnitID, info.SkillID, info.CD, info.Duration);
      case EFightInfo.EFightInfo_ChangeCD:
        return notifyView("ChangeSkillCooldown", info.UnitID, info.SkillID, info.value);
      case EFightInfo.EFightInfo_ShowDmgHandler:
        return notifyView("ShowDmgHandler", info.UnitID, info.Show);
      case EFightInfo.EFightInfo_DmgHandlerChange:
        return notifyView(
          "DmgHandlerChange",
          info.UnitID,
          info.SrcUnitID,
          info.Dmg,
          info.DmgMax,
          info.ChangeDmg,
        );
      case EFightInfo.EFightInfo_ShowWords:
        return notifyView("ShowWords", info.UnitID, info.Content);
      case EFightInfo.EFightInfo_BeatBack:
        return notifyView("BeatBack", info.UnitID, info.SkillStateID, info.BackDis, info.BackTime);
      case EFightInfo.EFightInfo_RoleRun:
        return notifyView("RoleRun", RUN_SPEED);
      case EFightInfo.EFightInfo_FightEnd:
        Log.d(TAG, "the winner is", info.CorpID);
        return notifyView("fightEnd", info.CorpID);
      case EFightInfo.EFightInfo_Result:
      case EFightInfo.EFightInfo_ClearSkillCooldown:
      case EFightInfo.EFightInfo_RefreshCD:
      case EFightInfo.EFightInfo_AttakClose:
        return undefined;
      case EFightInfo.EFightInfo_HPChange:
        this._fight_level = info.FightLevel;
        return this.playUnitEvent(info);
      case EFightInfo.EFightInfo_AddState:
      case EFightInfo.EFightInfo_PropChange:
      case EFightInfo.EFightInfo_UnitDead:
      case EFightInfo.EFightInfo_AttackBegin:
      case EFightInfo.EFightInfo_AddHpValue:
      case EFightInfo.EFightInfo_UnitMove:
      case EFightInfo.EFightInfo_StopMove:
        return this.playUnitEvent(info);
      default:
        return Log.e(TAG, "unknown event in the report:", info._type);
    }
  }

  /** Plays an event of a unit. Ignores it if the replay hasn't added the unit. */
  private playUnitEvent(info: UnitInfo) {
    const id = info._type === EFightInfo.EFightInfo_AttackBegin ? info.SrcUnitID : info.UnitID;
    const unit = this._units.get(id);
    if (!unit) return undefined;
    switch (info._type) {
      case EFightInfo.EFightInfo_AddState: {
        const { StateID, StateSID, SrcID, SrcSkillID } = info;
        if (info.Remove === 0) return notifyView("DelState", id, StateID, StateSID, SrcSkillID);
        return notifyView("AddState", id, StateID, StateSID, info.LeftTime, SrcID, SrcSkillID, info.Overlap);
      }
      case EFightInfo.EFightInfo_PropChange:
        return unit.changeFightProp(info.Name, info.Value);
      case EFightInfo.EFightInfo_UnitDead:
        return notifyView("UnitDead", unit);
      case EFightInfo.EFightInfo_AttackBegin: {
        const { AttackId, SkillSid, DestUnitId, TargetPos, Timer, AttackCount, AreaParam, SkinIdIdx } = info;
        const aim = [DestUnitId, TargetPos, Timer, AttackCount, AreaParam, SkinIdIdx] as const;
        return notifyView("AttackBegin", id, unit._unit_sid, AttackId, SkillSid, ...aim);
      }
      case EFightInfo.EFightInfo_HPChange:
        unit._props.HpProp = info.HPMax;
        return notifyView("HpChange", unit, info.Value, this);
      case EFightInfo.EFightInfo_AddHpValue:
        return notifyView("AddHPValue", unit, info.Value, this._units.get(info.SrcUnitID));
      case EFightInfo.EFightInfo_UnitMove:
        Object.assign(unit, { _is_move: WALKING, _cur_pos: info.CurPos, _end_pos: info.EndPos });
        return notifyView(
          "fightUnitMove",
          this._fight_id,
          id,
          info.Dir,
          0,
          info.CurPos,
          info.EndPos,
          info.Speed,
        );
      case EFightInfo.EFightInfo_StopMove:
        Object.assign(unit, { _is_move: 0, _cur_pos: info.CurPos });
        return notifyView("fightUnitStopMove", id, info.Stopval, info.CurPos);
    }
  }

  private playDamage(info: AttackDamageInfo) {
    const { AttackId, SkillSid, AttackerId, ContextId, TargetId, StageId, SkinIdIdx, DamageBack } = info;
    const notifyDamage = (from: number, to: number, amount: number, result: ESkillResult) =>
      notifyView("AttackDamage", AttackId, SkillSid, from, ContextId, to, StageId, amount, result, SkinIdIdx);
    notifyDamage(AttackerId, TargetId, info.DamageSum, info.DamageResult);
    if (DamageBack > 0) notifyDamage(TargetId, AttackerId, DamageBack, ESkillResult.ESkillResult_BACK);
  }

  private addUnit(info: AddUnitInfo): Unit {
    const unit: Unit = new FightUnit(this as unknown as FightField);
    const props = unit._props as Unit["_props"] & FightProps;
    props.MsgReadFromBuffer(info.props);
    Object.assign(unit, {
      _unit_id: info.UnitID,
      _unit_sid: info.UnitSid,
      _cur_pos: info.Pos,
      _corp_id: props.CorpId,
      _move_dir: props.CorpId === AppConst.CorpType.Self ? 1 : -1,
      _respossibility: info.UnitRespossibility || EUnitResponsibility.EUnit_Normal,
      _player: props.PlayerUid > 0 || info.RobotId ? new GamePlayer() : null,
      _wingGroupId: info.WingGroupId ?? 0,
      _wingSeniorId: info.WingSeniorId ?? 0,
      _mountId: info.MountId ?? 0,
      _fashionId: info.FashionId ?? 0,
    });
    if (info.IsParnter === 1)
      Object.assign(unit, {
        _owner_unit_id: info.OwnerID,
        _partner_id: info.ParnterID,
        _partner_idx: info.ParnterIdx,
      });
    this._units.set(info.UnitID, unit);
    return unit;
  }
}

/** Plays a replay on the battle logic's clock, for callers without their own frames. */
export function replayFightUpdate(replay: ReplayFight) {
  replay._event_handler?.close();
  replay._event_handler = undefined;
  for (;;) {
    const played = replay.getCurInfo();
    if (!played) return 0;
    replay.playFightInfo();
    const next = replay.getCurInfo();
    if (!next || next._time_stamp <= played._time_stamp) continue;
    const due = next._time_stamp - replay._fight_info[0]._time_stamp + replay._time;
    replay._event_handler = createTimeOutHandler(
      ClientBase._global_event_manager,
      due,
      replay,
      replayFightUpdate,
    );
    return 0;
  }
}
