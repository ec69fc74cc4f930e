import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { removeSkillById } from "#scripts/battle/unit/fight_unit_skills";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { getSeniorWingKey } from "#scripts/battle/unit/gloop_skills";

/*
 * The player's changes to a gloop's pets, wings and mount during a fight. The player's record already has the
 * new ones. As the ID of the old or new one, 0 stands for none.
 */

/** Replaces the pet in a slot, counted from 1. */
export function changePet(owner: battle.FightUnit, slot: number, partnerId: number) {
  if (owner._unit_controller?._partner_list[slot - 1]) owner.removeParnterUnit(slot - 1);
  const pet = owner.addOnePartnerUnit(slot - 1, partnerId);
  if (!pet) return;
  notifyView("AddPartnerUnit", pet);
  if (owner._is_move <= 0) return;
  // Report the owner's movement for the pet as well, so that the view moves it along.
  const { _fight_field: field, _end_pos: end } = owner;
  const { _unit_id: id, _move_dir: direction, _cur_pos: position, _props } = pet;
  notifyView("fightUnitMove", field._fight_id, id, direction, 0, position, end, _props.MoveSpeed, field);
}

export function changeWing(unit: battle.FightUnit, oldGroup: number, newGroup: number) {
  if (!unit._player) return;
  const { Wings, WingToSeniorWing } = unit._player.WingsManager;
  if (oldGroup > 0) {
    const level = Wings.get(oldGroup)?.Level ?? 0;
    for (const skillId of FightUtility.getWingSkills(100 * oldGroup + level) ?? [])
      removeSkillById(unit, skillId);
    removeSeniorWingSkills(unit, WingToSeniorWing.get(oldGroup) ?? 0);
    showWing(unit, 0, 0);
  }
  if (newGroup > 0) {
    unit.learnWingSkill();
    unit.learnSeniorWingSkill();
    showWing(unit, newGroup, WingToSeniorWing.get(newGroup) ?? 0);
  }
}

/** Replaces a gloop's senior wing. `oldId` and `newId` are the same when the senior wing was upgraded. */
export function changeSeniorWing(unit: battle.FightUnit, wingGroup: number, oldId: number, newId: number) {
  if (oldId > 0) {
    removeSeniorWingSkills(unit, oldId);
    showWing(unit, wingGroup, 0);
  }
  if (newId > 0) {
    unit.learnSeniorWingSkill();
    showWing(unit, wingGroup, newId);
  }
}

export function changeMount(unit: battle.FightUnit, oldId: number, newId: number) {
  const oldSkill = oldId > 0 ? FightUtility.getMountSkillBySeniorId(oldId) : 0;
  if (oldSkill && removeSkillById(unit, oldSkill)) notifyView("RemoveSkill", oldSkill);
  if (newId <= 0) return;
  unit.learnMountSkillBySeniorId(newId);
  notifyView("EquipMount", newId);
}

/** Removes the skill at any level, because after an upgrade the record already has the new level. */
function removeSeniorWingSkills(unit: battle.FightUnit, seniorWingId: number) {
  const level = unit._player?.WingsManager.SeniorWings.get(seniorWingId)?.Level ?? 1;
  const group = Math.floor(FightUtility.getSeniorWingSkill(seniorWingId, level) / 1000);
  if (group === 0) return;
  for (const skill of unit._unit_skill) {
    if (skill && !skill.isEmpty() && skill._skill_group_id === group) unit.removeSkill(skill._skill_index);
  }
}

function showWing(unit: battle.FightUnit, group: number, seniorWingId: number) {
  const { _unit_id, _unit_sid, _fight_field } = unit;
  // Store the new wings, because each stage renders the gloop again from these values.
  unit._wingGroupId = group;
  unit._wingSeniorId = seniorWingId && getSeniorWingKey(unit._player, group);
  notifyView("fightUnitChangeWing", _unit_id, _unit_sid, group, seniorWingId, _fight_field);
}
