import type * as battle from "#scripts/battle/definitions/battle_types";
import { FightField } from "#scripts/battle/field/fight_field";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { createPlayer, createStageRow, FightClock, GLOOP_IDS, MONSTER_IDS, useStages } from "./field_fixture";

type StateRow = TableRow<"StateDataConfigData">;
type SkillRow = TableRow<"SkillDataConfigData">;

export const NORMAL_ATTACK = AppConst.PlayerNormalAttckId;

/** Returns the table row of a buff that lasts ten seconds and does nothing. */
export const createStateRow = (ID: number, changes: Partial<StateRow> = {}): StateRow => ({
  ID,
  ShowFlag: 0,
  GroupID: Math.floor(ID / 1000),
  DurationTime: 10,
  RoundTime: 0,
  StateType: "ESkillStateType_Buff",
  ImmuneType: "",
  ControlFlags: "",
  OverLapMax: 1,
  DeadFlag: 0,
  RemoveStateTypes: 0,
  ShowParam: "",
  DeadNoClear: 0,
  NoClearFlag: 0,
  Effects: "",
  RoundActions: "",
  SkinId: "",
  RoundImmediately: 1,
  ...changes,
});

/** Returns the table row of a hit with a cooldown of ten seconds. */
export const createSkillRow = (ID: number, changes: Partial<SkillRow> = {}): SkillRow => ({
  ID,
  GroupID: Math.floor(ID / 1000),
  SkillName: "",
  TargetType: "ETargetType_Unit",
  CastType: "ECastType_Normal",
  DamageMode: "",
  DamageType: "EDamageType_Physical",
  Aggression: 1,
  BeginCD: 0,
  CoolDown: 10,
  MinCD: 0,
  PrepareTime: 0,
  DamageTime: 0,
  RangeSpeed: 0,
  AttackInterVal: 0,
  FireRange: 2,
  AreaType: "",
  AreaParam: 0,
  TargetMax: 1,
  Damage: 1,
  ParamDamage: "",
  DamageTimes: 1,
  AttackerConditions: "",
  TargetCondition: "",
  AttackActions: "",
  TargetAction: "",
  AttackEndAction: "",
  CloseActions: "",
  SkinId: "",
  CastUnitType: "ECastUnitType_Self",
  AttackKind: "near",
  SkillInfo: "",
  RangMinTime: 0,
  DisposableAnimation: "",
  WhetherTriggerSkill: 0,
  DamageUpper: 0,
  PetSumDamage: 0,
  AddOnDamage: "",
  ...changes,
});

/** Loads the game's tables with a single stage. Each table in `tables` replaces the game's own. */
export const useTables = (tables: Record<string, unknown>) =>
  useStages([createStageRow(1)], tables as unknown as LoadedTables);

/** A gloop and a monster facing each other. The fight hasn't begun, so neither of them acts by itself. */
export class TestFight {
  readonly clock = new FightClock();
  readonly field = new FightField(5, this.clock.manager);
  readonly hero: battle.FightUnit;
  readonly enemy: battle.FightUnit;

  constructor(
    readonly player = createPlayer(GLOOP_IDS),
    fightId: number = AppConst.MainFieldType,
  ) {
    this.field._fight_id = fightId;
    this.field.createFieldController()._cur_fight_controller_id = 1;
    this.hero = this.add(GLOOP_IDS[0], 1, 5);
    this.enemy = this.add(MONSTER_IDS[0], 2, 8);
  }

  add(unitSid: number, corp: number, position: number) {
    const controller = this.field.createUnitController();
    const player = corp === 1 ? this.player : null;
    const unit = this.field.createFightUnit(controller, unitSid, corp, player) as battle.FightUnit;
    unit.setBornPos(corp, position);
    return unit;
  }

  /** Advances timers and events, but lets no unit make decisions. */
  wait(milliseconds: number, step = 100) {
    for (let passed = 0; passed < milliseconds; passed += step) {
      this.clock.manager._time_now += step;
      this.field._event_manager.raiseExpireEvent(this.clock.now);
      this.field._event_manager.handleEvents();
    }
  }
}
