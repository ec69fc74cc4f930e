import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { EFightInfo } from "./fight_enum";
import type { ESkillResult } from "./skill_enum";

/*
 * Events of a replay, in chronological order. They are sent as maps, so the field names are part of the
 * format, misspellings included. Positions and distances are in field units, times in milliseconds.
 */

/** An event of a replay. */
export class FieldInfoBase {
  /** Time on the fight's clock. */
  constructor(public _time_stamp: number) {}
}

/** Returns the base class for one kind of event. Its type argument lists the event's fields. */
function createInfoClass<Kind extends EFightInfo>(kind: Kind) {
  class Info extends FieldInfoBase {
    readonly _type = kind;

    constructor(timeStamp: number, fields: object) {
      super(timeStamp);
      Object.assign(this, fields);
    }
  }
  return Info as new <Fields extends object>(
    timeStamp: number,
    fields: Fields,
  ) => Info & Fields;
}

/** The start of the fight, which is always the first event. */
export class FieldBeginInfo extends createInfoClass(EFightInfo.EFightInfo_Begin)<{
  _fight_id: number;
  _start_time: number;
  _fight_duration: number;
  /** Stage ID, which determines the kind of fight. */
  _fight_state_id: number;
}> {}

export class AddUnitInfo extends createInfoClass(EFightInfo.EFightInfo_AddUnit)<{
  UnitID: number;
  Pos: number;
  /** ID of a gloop, monster or pet. */
  UnitSid: number;
  PlayerUid?: number;
  /** Snapshot of the unit's `FightProps`. */
  props: SentSnapshot;
  IsParnter?: number;
  OwnerID?: number;
  ParnterID?: number;
  ParnterIdx?: number;
  /** Set for an opponent that no player controls. */
  RobotId?: number;
  UnitRespossibility?: number;
  WingGroupId?: number;
  FashionId?: number;
  MountId?: number;
  MountStar?: number;
  WingSeniorId?: number;
}> {}

export class AddStateInfo extends createInfoClass(EFightInfo.EFightInfo_AddState)<{
  UnitID: number;
  /** ID of this instance of the state. */
  StateID: number;
  /** Row ID in the state table. */
  StateSID: number;
  /** Remaining time; below 0: unlimited. */
  LeftTime: number;
  /** 0: the state ends. */
  Remove: number;
  SrcID: number;
  SrcSkillID: number;
  Overlap: number;
}> {}

export class PropChangeInfo extends createInfoClass(EFightInfo.EFightInfo_PropChange)<{
  UnitID: number;
  Name: string;
  Value: number;
}> {}

export class AttackDamageInfo extends createInfoClass(EFightInfo.EFightInfo_Damage)<{
  AttackId: number;
  StartTime: number;
  SkillSid: number;
  AttackerId: number;
  ContextId: number;
  TargetId: number;
  StageId: number;
  DamageSum: number;
  RDamageSum: number;
  DamageResult: ESkillResult;
  AttackState: number;
  PantertId: number;
  /** Damage reflected by the target to the attacker. */
  DamageBack: number;
  SkinIdIdx: number;
}> {}

export class UnitDeadInfo extends createInfoClass(EFightInfo.EFightInfo_UnitDead)<{ UnitID: number }> {}

export class AttackBeginInfo extends createInfoClass(EFightInfo.EFightInfo_AttackBegin)<{
  AttackId: number;
  SrcUnitID: number;
  ParentID: number;
  DestUnitId: number;
  SkillSid: number;
  ContextId: number;
  TargetPos: number;
  /** Travel time. */
  Timer: number;
  AttackCount: number;
  AreaParam: number;
  SkinIdIdx: number;
}> {}

export class HPChangeInfo extends createInfoClass(EFightInfo.EFightInfo_HPChange)<{
  UnitID: number;
  Value: number;
  /** In the Lamp Trial, the number of health bars that the boss has lost. Otherwise, the fight's level. */
  FightLevel: number;
  HPMax: number;
}> {}

export class AddHPInfo extends createInfoClass(EFightInfo.EFightInfo_AddHpValue)<{
  UnitID: number;
  Value: number;
  SrcUnitID: number;
}> {}

export class SkillCoolDown extends createInfoClass(EFightInfo.EFightInfo_SkillCoolDown)<{
  UnitID: number;
  SkillID: number;
  CD: number;
  Duration: number;
}> {}

export class ClearSkillCoolDown extends createInfoClass(EFightInfo.EFightInfo_ClearSkillCooldown)<{
  UnitID: number;
  SkillID: number;
}> {}

export class UnitMoveInfo extends createInfoClass(EFightInfo.EFightInfo_UnitMove)<{
  UnitID: number;
  Dir: number;
  Speed: number;
  CurPos: number;
  EndPos: number;
}> {}

export class AttackCloseInfo extends createInfoClass(EFightInfo.EFightInfo_AttakClose)<{
  AttackID: number;
}> {}

export class UnitStopMove extends createInfoClass(EFightInfo.EFightInfo_StopMove)<{
  UnitID: number;
  Stopval: number;
  CurPos: number;
}> {}

/** The end of the fight, with the winning side. */
export class FightEndInfo extends createInfoClass(EFightInfo.EFightInfo_FightEnd)<{ CorpID: number }> {}

export class ChangeCoolDown extends createInfoClass(EFightInfo.EFightInfo_ChangeCD)<{
  UnitID: number;
  SkillID: number;
  value: number;
}> {}

export class ShowDmgHandler extends createInfoClass(EFightInfo.EFightInfo_ShowDmgHandler)<{
  UnitID: number;
  Show: boolean;
}> {}

export class DmgHandlerChange extends createInfoClass(EFightInfo.EFightInfo_DmgHandlerChange)<{
  UnitID: number;
  SrcUnitID: number;
  Dmg: number;
  DmgMax: number;
  /** Below 0: damage that the shield has absorbed. */
  ChangeDmg: number;
}> {}

export class ShowWords extends createInfoClass(EFightInfo.EFightInfo_ShowWords)<{
  UnitID: number;
  Content: string;
}> {}

export class BeatBack extends createInfoClass(EFightInfo.EFightInfo_BeatBack)<{
  UnitID: number;
  SkillStateID: number;
  BackDis: number;
  BackTime: number;
}> {}

export class RoleRun extends createInfoClass(EFightInfo.EFightInfo_RoleRun)<{
  UnitID: number;
  Speed: number;
}> {}

/** Events without details. */
interface PlainInfo extends FieldInfoBase {
  _type: EFightInfo.EFightInfo_Damages | EFightInfo.EFightInfo_Result | EFightInfo.EFightInfo_RefreshCD;
}

/** Events about a unit that an earlier event has added. */
export type UnitInfo =
  | AddStateInfo
  | PropChangeInfo
  | UnitDeadInfo
  | AttackBeginInfo
  | HPChangeInfo
  | AddHPInfo
  | UnitMoveInfo
  | UnitStopMove;

export type FightInfo =
  | UnitInfo
  | FieldBeginInfo
  | AddUnitInfo
  | AttackDamageInfo
  | SkillCoolDown
  | ClearSkillCoolDown
  | AttackCloseInfo
  | FightEndInfo
  | ChangeCoolDown
  | ShowDmgHandler
  | DmgHandlerChange
  | ShowWords
  | BeatBack
  | RoleRun
  | PlainInfo;

/**
 * The player and gloops of one side, for the screen around a duel. Sent separately from the events, once per
 * side.
 */
export interface FieldLineupInfo {
  /** The side, 1 or 2. */
  Crop?: number;
  PlayerId?: number;
  NickName?: string;
  ImgUrl?: string;
  LineupGloopIds?: readonly number[];
  GloopInfos?: readonly (readonly [gloopId: number, level?: number, stars?: number])[];
}

declare module "#scripts/protocol/message_fields" {
  interface FieldTypes {
    FightInfo: FightInfo;
    FieldLineupInfo: FieldLineupInfo;
  }
}
