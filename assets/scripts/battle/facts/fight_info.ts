import type { SentImage } from "#scripts/entity/container";
import { EFightInfo } from "./fight_enum";
import type { ESkillResult } from "./skill_enum";

/*
 * What happened in a fight that somebody else computed: a list of these in order of time. They travel as maps, so
 * their fields are called as senders call them, slips included. Places and distances are those of the field, times
 * are milliseconds.
 */

/** One event of a report. */
export class FieldInfoBase {
  /** On the fight's clock. */
  constructor(public _time_stamp: number) {}
}

/** The class of one kind of event; whoever extends it says what the event tells. */
function infoOf<Kind extends EFightInfo>(kind: Kind) {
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

/** Always the first. */
export class FieldBeginInfo extends infoOf(EFightInfo.EFightInfo_Begin)<{
  _fight_id: number;
  _start_time: number;
  _fight_duration: number;
  /** The stage, which tells the kind of fight. */
  _fight_state_id: number;
}> {}

export class AddUnitInfo extends infoOf(EFightInfo.EFightInfo_AddUnit)<{
  UnitID: number;
  Pos: number;
  /** Id of a gloop, a monster or a pet. */
  UnitSid: number;
  PlayerUid?: number;
  /** An image of the unit's `FightProps`. */
  props: SentImage;
  IsParnter?: number;
  OwnerID?: number;
  ParnterID?: number;
  ParnterIdx?: number;
  /** Set for an opponent that nobody plays. */
  RobotId?: number;
  UnitRespossibility?: number;
  WingGroupId?: number;
  FashionId?: number;
  MountId?: number;
  MountStar?: number;
  WingSeniorId?: number;
}> {}

export class AddStateInfo extends infoOf(EFightInfo.EFightInfo_AddState)<{
  UnitID: number;
  /** This one state, and its row in the table. */
  StateID: number;
  StateSID: number;
  /** Below 0 for ever. */
  LeftTime: number;
  /** 0: the state ends. */
  Remove: number;
  SrcID: number;
  SrcSkillID: number;
  Overlap: number;
}> {}

export class PropChangeInfo extends infoOf(EFightInfo.EFightInfo_PropChange)<{
  UnitID: number;
  Name: string;
  Value: number;
}> {}

export class AttackDamageInfo extends infoOf(EFightInfo.EFightInfo_Damage)<{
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
  /** What the target gave back to the attacker. */
  DamageBack: number;
  SkinIdIdx: number;
}> {}

export class UnitDeadInfo extends infoOf(EFightInfo.EFightInfo_UnitDead)<{ UnitID: number }> {}

export class AttackBeginInfo extends infoOf(EFightInfo.EFightInfo_AttackBegin)<{
  AttackId: number;
  SrcUnitID: number;
  ParentID: number;
  DestUnitId: number;
  SkillSid: number;
  ContextId: number;
  TargetPos: number;
  /** How long it is under way. */
  Timer: number;
  AttackCount: number;
  AreaParam: number;
  SkinIdIdx: number;
}> {}

export class HPChangeInfo extends infoOf(EFightInfo.EFightInfo_HPChange)<{
  UnitID: number;
  Value: number;
  /** How many of its bars a boss has lost. */
  FightLevel: number;
  HPMax: number;
}> {}

export class AddHPInfo extends infoOf(EFightInfo.EFightInfo_AddHpValue)<{
  UnitID: number;
  Value: number;
  SrcUnitID: number;
}> {}

export class SkillCoolDown extends infoOf(EFightInfo.EFightInfo_SkillCoolDown)<{
  UnitID: number;
  SkillID: number;
  CD: number;
  Duration: number;
}> {}

export class ClearSkillCoolDown extends infoOf(EFightInfo.EFightInfo_ClearSkillCooldown)<{
  UnitID: number;
  SkillID: number;
}> {}

export class UnitMoveInfo extends infoOf(EFightInfo.EFightInfo_UnitMove)<{
  UnitID: number;
  Dir: number;
  Speed: number;
  CurPos: number;
  EndPos: number;
}> {}

export class AttackCloseInfo extends infoOf(EFightInfo.EFightInfo_AttakClose)<{ AttackID: number }> {}

export class UnitStopMove extends infoOf(EFightInfo.EFightInfo_StopMove)<{
  UnitID: number;
  Stopval: number;
  CurPos: number;
}> {}

/** The winning side. */
export class FightEndInfo extends infoOf(EFightInfo.EFightInfo_FightEnd)<{ CorpID: number }> {}

export class ChangeCoolDown extends infoOf(EFightInfo.EFightInfo_ChangeCD)<{
  UnitID: number;
  SkillID: number;
  value: number;
}> {}

export class ShowDmgHandler extends infoOf(EFightInfo.EFightInfo_ShowDmgHandler)<{
  UnitID: number;
  Show: boolean;
}> {}

export class DmgHandlerChange extends infoOf(EFightInfo.EFightInfo_DmgHandlerChange)<{
  UnitID: number;
  SrcUnitID: number;
  Dmg: number;
  DmgMax: number;
  /** Below 0: the shield took this much. */
  ChangeDmg: number;
}> {}

export class ShowWords extends infoOf(EFightInfo.EFightInfo_ShowWords)<{ UnitID: number; Content: string }> {}

export class BeatBack extends infoOf(EFightInfo.EFightInfo_BeatBack)<{
  UnitID: number;
  SkillStateID: number;
  BackDis: number;
  BackTime: number;
}> {}

export class RoleRun extends infoOf(EFightInfo.EFightInfo_RoleRun)<{ UnitID: number; Speed: number }> {}

/** Kinds that tell nothing but their moment. */
interface PlainInfo extends FieldInfoBase {
  _type: EFightInfo.EFightInfo_Damages | EFightInfo.EFightInfo_Result | EFightInfo.EFightInfo_RefreshCD;
}

/** What happens to a unit that came in before. */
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

/** Who fights, for the screen around a duel: it comes beside the events, one for each side. */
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
  interface Shapes {
    FightInfo: FightInfo;
    FieldLineupInfo: FieldLineupInfo;
  }
}
