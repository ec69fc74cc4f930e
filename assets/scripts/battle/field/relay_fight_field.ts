import type * as battle from "#scripts/battle/definitions/battle_types";
import { EEventType } from "#scripts/battle/definitions/skill_enum";
import { GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { learnSkillsInEffect } from "#scripts/battle/unit/hero";
import { AppConst } from "#scripts/protocol/app_const";
import { FightField, UNDECIDED } from "./fight_field";

const { CorpType } = AppConst;

/** A field on which the player's gloops fight in turn. The next one enters where the last one fell. */
export abstract class RelayFightField extends FightField {
  /** Gloops that are still waiting, in order. */
  _substitute_unit_ids: number[] = [];

  hasSubstitute(): boolean {
    return this._substitute_unit_ids.length > 0;
  }

  gotoBattleSubstitute(
    gloopId: number,
    fallenUnit: battle.FightUnit,
    player: battle.GamePlayer | null,
  ): boolean {
    const controller = this._fight_controller;
    if (!controller || !player || !this._substitute_unit_ids.includes(gloopId)) return false;
    this._substitute_unit_ids.shift();
    const unit = this.createFightUnit(this.createUnitController(), gloopId, CorpType.Self, player);
    if (!unit) return false;
    unit.copyCountIndex(fallenUnit);
    // Pass on the kills, because only the last gloop reports them, and quests count them.
    unit._kill_count = fallenUnit._kill_count;
    const excludedSkillIds = this.getLeaderSkills(fallenUnit, player);
    unit.addPartnerUnit();
    unit.setBornPos(CorpType.Self, fallenUnit._cur_pos);
    unit.startUnit(true);
    const lead = controller._unit;
    controller._unit = unit;

    learnSkillsInEffect(unit, player, excludedSkillIds);
    this.prepareSubstitute(unit, lead);
    this.raiseSubstituteEvent(unit);
    this.onSubstituteEntered(unit);
    return true;
  }

  protected override findWinnerAfterFall(unit: battle.FightUnit): number {
    if (!this.isDefeated(unit._corp_id) || !unit.isPlayer()) return super.findWinnerAfterFall(unit);
    const [next] = this._substitute_unit_ids;
    return this.gotoBattleSubstitute(next, unit, unit._player) ? UNDECIDED : super.findWinnerAfterFall(unit);
  }

  /** Doesn't revive gloops, because this kind of fight shows which ones have fallen. */
  protected override reviveFallenGloops() {}

  /**
   * Returns the leader's own skills. They are among the player's skills in effect, but other gloops don't
   * learn them.
   */
  protected abstract getLeaderSkills(fallen: battle.FightUnit, player: battle.GamePlayer): readonly number[];

  protected prepareSubstitute(unit: battle.FightUnit, _lead: battle.FightUnit | null) {
    unit.learnSelfSkill();
    unit.learnWingSkill();
    unit.learnSeniorWingSkill();
    unit.learnMountSkill();
    unit.learnDmgHandlerSkill();
  }

  protected abstract onSubstituteEntered(unit: battle.FightUnit): void;

  private raiseSubstituteEvent(unit: battle.FightUnit) {
    const event = new GameEvent(EEventType.EEventType_SubstituteGotoBattle, CorpType.Self, 0);
    const numbers = this._event_manager.raiseEvent(event);
    numbers?.setInt32(0, unit._unit_id);
    numbers?.setInt32(4, unit._unit_sid);
  }
}
