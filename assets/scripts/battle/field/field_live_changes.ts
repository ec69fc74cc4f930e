import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { getSeniorWingKey } from "#scripts/battle/unit/gloop_skills";
import { AppConst } from "#scripts/protocol/app_const";
import { FieldUnits } from "./field_units";

const PARTNER_SLOT_COUNT = 5;

/** Applies the player's changes to pets, wings and mounts during a fight. */
export abstract class FieldLiveChanges extends FieldUnits {
  handleAddParnterUnit(playerUid: number, slot: number, partnerId: number) {
    const owner = this.findOwner(playerUid, slot);
    if (!owner) return;
    if (owner._unit_controller?._partner_list[slot - 1]) owner.removeParnterUnit(slot - 1);
    const partner = owner.addOnePartnerUnit(slot - 1, partnerId);
    if (!partner) return;
    notifyView("AddPartnerUnit", partner);
    if (owner._is_move <= 0) return;
    // Report the owner's movement for the pet as well, so that the view moves it along.
    notifyView(
      "fightUnitMove",
      this._fight_id,
      partner._unit_id,
      partner._move_dir,
      0,
      partner._cur_pos,
      owner._end_pos,
      partner._props.MoveSpeed,
      this.asFightField,
    );
  }

  handleRemoveParnterUnit(playerUid: number, slot: number, _partnerId: number) {
    const partner = this.findOwner(playerUid, slot)?.removeParnterUnit(slot - 1);
    if (partner) notifyView("RemoveUnit", partner);
  }

  handleChangeWing(_playerUid: number, gloopId: number, oldGroup: number, newGroup: number) {
    const unit = this.getOwnGloops().find((gloop) => gloop._unit_sid === gloopId);
    if (!unit?._player) return;
    const { Wings, WingToSeniorWing } = unit._player.WingsManager;
    if (oldGroup > 0) {
      const level = Wings.get(oldGroup)?.Level ?? 0;
      for (const skillId of FightUtility.getWingSkills(100 * oldGroup + level) ?? [])
        removeSkillById(unit, skillId);
      removeSeniorWingSkills(unit, WingToSeniorWing.get(oldGroup) ?? 0);
      this.showWing(unit, 0, 0);
    }
    if (newGroup > 0) {
      unit.learnWingSkill();
      unit.learnSeniorWingSkill();
      this.showWing(unit, newGroup, WingToSeniorWing.get(newGroup) ?? 0);
    }
  }

  /** Replaces a gloop's senior wing. `oldId` and `newId` are the same when the senior wing was upgraded. */
  handleSeniorChangeWing(_playerUid: number, wingGroup: number, oldId: number, newId: number) {
    const unit = this.getOwnGloops().find((gloop) => wearsWing(gloop, wingGroup));
    if (!unit) return;
    if (oldId > 0) {
      removeSeniorWingSkills(unit, oldId);
      this.showWing(unit, wingGroup, 0);
    }
    if (newId > 0) {
      unit.learnSeniorWingSkill();
      this.showWing(unit, wingGroup, newId);
    }
  }

  handleChangeMount(_playerUid: number, oldId: number, newId: number) {
    for (const unit of this.getOwnGloops()) {
      const oldSkill = oldId > 0 ? FightUtility.getMountSkillBySeniorId(oldId) : 0;
      if (oldSkill && removeSkillById(unit, oldSkill)) notifyView("RemoveSkill", oldSkill);
      if (newId <= 0) continue;
      unit.learnMountSkillBySeniorId(newId);
      notifyView("EquipMount", newId);
    }
  }

  private findOwner(playerUid: number, slot: number) {
    if (!(slot >= 1 && slot <= PARTNER_SLOT_COUNT)) return undefined;
    for (const unit of this._units.values()) if (unit._player?.PlayerUid === playerUid) return unit;
    return undefined;
  }

  private getOwnGloops() {
    const ownUnits = this._corp_units[AppConst.CorpType.Self - 1];
    return [...ownUnits.values()].filter((unit) => unit.isPlayer() && !unit.isAssistor());
  }

  private showWing(unit: battle.FightUnit, group: number, seniorWingId: number) {
    const { _unit_id, _unit_sid } = unit;
    // Store the new wings, because each stage renders the gloop again from these values.
    unit._wingGroupId = group;
    unit._wingSeniorId = seniorWingId && getSeniorWingKey(unit._player, group);
    notifyView("fightUnitChangeWing", _unit_id, _unit_sid, group, seniorWingId, this.asFightField);
  }
}

function wearsWing(unit: battle.FightUnit, wingGroup: number) {
  return unit._player?.WingsManager.WingToGloop.get(wingGroup) === unit._unit_sid;
}

function removeSkillById(unit: battle.FightUnit, skillId: number) {
  const skill = unit.findSkill(skillId);
  if (skill) unit.removeSkill(skill._skill_index);
  return !!skill;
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
