import { notifyView } from "#scripts/battle/client/client_callback";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { createHero, createSkill } from "#scripts/battle/unit/hero";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import "#scripts/battle/definitions/field_state_config_data";
import "#scripts/battle/definitions/fight_tables";

const { CorpType } = AppConst;

/** Value of `Refresh` with which gloops keep their health and cooldowns. Any other number restores them. */
const KEEP_HEROES = -1;
const RESTORE_HEROES = 1;

/**
 * Returns the time limit of a stage in milliseconds, extended by the player's talents; 0 or less if there is
 * none.
 */
function getTimeLimitMs(stage: FieldStateConfig | undefined, { _player }: battle.FightUnit) {
  const { LastTime = -1 } = stage ?? {};
  return LastTime > 0 ? LastTime + (_player?.FightTimeProp?.Value ?? 0) : LastTime;
}

/** Sets up one stage after another on a field. */
export class FieldController {
  _cur_fight_controller_id = 0;
  /** The gloop that currently fights for side 1. */
  _unit: battle.FightUnit | null = null;
  _isLoop = 1;

  constructor(public _fight_field: battle.FightField) {}

  getFieldStateData(): FieldStateConfig | undefined {
    return ConfigLoad.FieldStateData.getDataById(this._cur_fight_controller_id);
  }

  initFieldController(stageId: number, lead: battle.FightUnit, field = this._fight_field, isLost = false) {
    this.changeZoneSkills(field, this.getFieldStateData(), "removeFieldSkill");
    this._fight_field = field;
    this._cur_fight_controller_id = stageId;
    const stage = this.getFieldStateData();
    this.changeZoneSkills(field, stage, "addFieldSkill");

    this._unit = this.prepareLead(lead, isLost ? RESTORE_HEROES : (stage?.Refresh ?? RESTORE_HEROES));
    if (stage) {
      this._unit.setBornPos(CorpType.Self, stage.BornPos);
      this.createMonsters(stage);
    }
    field._fight_time_duration = getTimeLimitMs(stage, this._unit);
    field.initFightFields();
  }

  handleNotifyEndField(result: number, stageId: number, nextStageId: number) {
    if (this.isOver(stageId, nextStageId)) this.enterStage(result, stageId, nextStageId);
  }

  /** Ends all attacks and removes the opposite side's units. */
  resetFieldState(_stageId: number, _nextStageId: number) {
    const field = this._fight_field;
    field.closeUnitAttacks();
    for (const { _unit } of [...field._controllers.values()]) {
      if (_unit?._corp_id === CorpType.Opposite) field.removeFightUnit(_unit);
    }
  }

  /**
   * Makes the leader of the line-up fight again, and the other gloops wait for their turn. Only the main line
   * does this.
   */
  resetHeroes(_field: battle.FightField) {}

  /**
   * Whether the current stage has ended. After a new login, the server may report the same stage again. It
   * has then only ended if its fight has a result.
   */
  protected isOver(stageId: number, nextStageId: number) {
    if (stageId !== this._cur_fight_controller_id) return false;
    return stageId !== nextStageId || this._fight_field._fight_result >= 0;
  }

  protected enterStage(result: number, stageId: number, nextStageId: number) {
    const nextStage = ConfigLoad.FieldStateData.getDataById(nextStageId);
    if (!nextStage || !this._unit) return;
    const field = this._fight_field;
    this.resetFieldState(stageId, nextStageId);
    notifyView("EnterNextFight", result, this._unit, this._cur_fight_controller_id, nextStageId);
    field._handle_close_handler?.close();
    field._handle_close_handler = null;
    if (nextStage.Refresh !== KEEP_HEROES) this.resetHeroes(field);
    this.initFieldController(nextStageId, this._unit, field, result === CorpType.Opposite);
    notifyView("PrepareFight", field, nextStageId);
  }

  /** Returns the gloop for the next stage. A fallen one can't return, so a new unit replaces it. */
  private prepareLead(lead: battle.FightUnit, refresh: number) {
    const field = this._fight_field;
    const isOnField = field.getFightUnit(lead._unit_id) === lead;
    if (isOnField && lead.isAlive()) {
      // Don't refresh a unit that hasn't fought yet: this would reset the counters of its first skills.
      if (lead._started) lead.refreshState(refresh);
      return lead;
    }
    if (isOnField) field.removeFightUnit(lead);
    return (lead._player && createHero(field, lead._unit_sid, lead._player)) ?? lead;
  }

  private createMonsters({ _unit_ids, _unit_poses, FightSize }: FieldStateConfig) {
    const field = this._fight_field;
    for (const [index, unitSid] of _unit_ids.entries()) {
      const monster = field.createFightUnit(field.createUnitController(), unitSid, CorpType.Opposite, null);
      if (!monster) return;
      monster.setBornPos(CorpType.Opposite, _unit_poses[index] ?? _unit_poses.at(-1) ?? FightSize);
      for (const skillId of monster.getUnitData()?._skills ?? []) {
        const skill = createSkill(skillId, 1);
        const row = skill.getSkillData();
        if (row) monster.learnSkill(-1, skill, row.BeginCD);
      }
    }
  }

  /** Adds or removes a stage's zone skills, which apply to both sides. */
  private changeZoneSkills(
    field: battle.FightField,
    stage: FieldStateConfig | undefined,
    change: "addFieldSkill" | "removeFieldSkill",
  ) {
    for (const skillId of stage?.ZoneSkills ?? []) {
      field[change](CorpType.Self, skillId);
      field[change](CorpType.Opposite, skillId);
    }
  }
}
