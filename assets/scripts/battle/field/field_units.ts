import type * as battle from "#scripts/battle/definitions/battle_types";
import { EFieldState, EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import { FightUnit } from "#scripts/battle/unit/fight_unit";
import { getUnitClass } from "#scripts/battle/unit/fight_unit_class";
import type { PartnerSetup } from "#scripts/battle/unit/fight_unit_partners";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { createSkill } from "#scripts/battle/unit/hero";
import { UnitController } from "#scripts/battle/unit/unit_controller";
import { FieldTargets } from "./field_targets";

const { isFightCorp } = FightUtility;

/** Adds and removes units, and manages the skills that all fighters of a side share. */
export abstract class FieldUnits extends FieldTargets {
  abstract checkFightEnd(unit?: battle.FightUnit): number;

  createUnitController(): battle.UnitController {
    const controller = new UnitController(this.asFightField);
    controller.initUnitController();
    controller._controller_id = ++this._controller_id_gen;
    this._controllers.set(controller._controller_id, controller);
    return controller;
  }

  createFightUnit(
    controller: battle.UnitController,
    unitSid: number,
    corp: number,
    player: battle.GamePlayer | null,
    role = EUnitResponsibility.EUnit_Normal,
  ): battle.FightUnit | undefined {
    if (this.isClosed()) return undefined;
    const UnitClass = getUnitClass(this._fight_id, unitSid, !!player);
    const unit: battle.FightUnit = new UnitClass(this.asFightField);
    unit.initFightUnit(controller, unitSid, ++this._unit_id_gen, corp, player, role);
    this._units.set(unit._unit_id, unit);
    if (!isFightCorp(corp)) return undefined;
    setIdProps(unit, corp, unitSid, -1);
    this.addToSide(unit);
    return unit;
  }

  createFightUnitPartner(
    setup: PartnerSetup,
    owner: battle.FightUnit,
    unitSid: number,
    corp: number,
    index: number,
  ): battle.FightUnit | undefined {
    if (this.isClosed()) return undefined;
    const partner: battle.FightUnit = new FightUnit(this.asFightField);
    partner.initPartnerUnit(setup, corp, owner, ++this._unit_id_gen);
    this._units.set(partner._unit_id, partner);
    setIdProps(partner, corp, unitSid, owner._unit_id);
    partner._owner_unit_id = owner._unit_id;
    partner._partner_idx = index;
    return partner;
  }

  addFightUnit(unit: battle.FightUnit): battle.FightUnit | undefined {
    if (this.isClosed()) return undefined;
    this._units.set(unit._unit_id, unit);
    this._units = sortById(this._units);
    if (!isFightCorp(unit._corp_id)) return unit;
    this.addToSide(unit);
    const side = unit._corp_id - 1;
    this._corp_units[side] = sortById(this._corp_units[side]);
    return unit;
  }

  removeFightUnit(unit: battle.FightUnit | null, reason = 0, closeStates = true) {
    if (!unit) return;
    unit._hp_recover_handler?.close();
    unit._hp_recover_handler = null;
    if (closeStates) unit.closeStates();
    if (unit.isPartner()) {
      this.removeParnterUnit(unit);
      return;
    }
    const controller = unit._unit_controller;
    if (controller) {
      // Check for the fight's end while the unit is still counted. Otherwise, removing the last unit would
      // end the fight.
      this.checkFightEnd(unit);
      if (isFightCorp(unit._corp_id) && isCounted(unit)) this._unit_counts[unit._corp_id - 1]--;
      this.destroyUnitController(controller, reason, closeStates);
      return;
    }
    unit._skill_handler.close();
    this._units.delete(unit._unit_id);
    if (isFightCorp(unit._corp_id)) this._corp_units[unit._corp_id - 1].delete(unit._unit_id);
  }

  removeParnterUnit(partner: battle.FightUnit) {
    const owner = partner.isPartner() ? this.getFightUnit(partner._owner_unit_id) : undefined;
    if (!owner) return;
    const partners = owner._unit_controller?._partner_list ?? [];
    const slot = partners.indexOf(partner);
    if (slot >= 0) partners[slot] = null;
    this._units.delete(partner._unit_id);
  }

  destroyUnitController(controller: battle.UnitController, reason = 0, closeStates = true) {
    const unit = controller._unit;
    if (unit?.isPlayer() && !unit.isPartner()) {
      unit._event_marker_bak = closeStates ? null : (controller._event_marker?._mark_events ?? null);
      for (const partner of controller._partner_list) this.removeFightUnit(partner, 0, closeStates);
    }
    this._controllers.delete(controller._controller_id);
    if (unit) {
      unit._unit_controller = null;
      this.removeFightUnit(unit, reason, closeStates);
      controller._unit = null;
    }
    controller._event_marker = null;
    controller.destroy();
  }

  isAssistUnit(corp: number, unitSid: number): boolean {
    for (const unit of this._corp_units[corp - 1]?.values() ?? []) {
      if (unit._unit_sid === unitSid && unit.isAssistor()) return true;
    }
    return false;
  }

  addFieldSkill(corp: number, skillId: number) {
    const skills = this._corp_skills[corp - 1];
    if (!skills || skills.includes(skillId)) return;
    skills.push(skillId);
    for (const unit of this.getSkilledUnits(corp)) learnFieldSkill(unit, skillId);
  }

  removeFieldSkill(corp: number, skillId: number) {
    const skills = this._corp_skills[corp - 1];
    if (!skills) return;
    const index = skills.indexOf(skillId);
    if (index >= 0) skills.splice(index, 1);
    for (const unit of this.getSkilledUnits(corp)) {
      const skill = unit.findSkill(skillId);
      if (skill) unit.removeSkill(skill._skill_index);
    }
  }

  /** Clears the skills that new units of each side learn. Existing units keep theirs. */
  clearFieldSkill() {
    this._corp_skills = [[], []];
  }

  private isClosed() {
    return this._field_state >= EFieldState.EFieldState_Close;
  }

  private addToSide(unit: battle.FightUnit) {
    if (unit.isActor()) return;
    const side = unit._corp_id - 1;
    this._corp_units[side].set(unit._unit_id, unit);
    if (unit.isAssistor()) return;
    this._unit_counts[side]++;
    if (!unit.isPartner()) for (const skillId of this._corp_skills[side]) learnFieldSkill(unit, skillId);
  }

  private getSkilledUnits(corp: number) {
    return [...this._corp_units[corp - 1].values()].filter((unit) => !unit.isPartner() && !unit.isAssistor());
  }
}

/** Whether the unit counts for victory and defeat. A side with only helpers left has lost. */
const isCounted = (unit: battle.FightUnit) => !unit.isAssistor() && !unit.isActor();

const sortById = <Value>(table: Map<number, Value>) => new Map([...table].sort(([a], [b]) => a - b));

function setIdProps(unit: battle.FightUnit, corp: number, unitSid: number, ownerId: number) {
  const props = unit._props;
  props.CorpId = corp;
  props.UnitSid = unitSid;
  props.UnitId = unit._unit_id;
  props.OwnerId = ownerId;
}

function learnFieldSkill(unit: battle.FightUnit, skillId: number) {
  if (!unit.findSkill(skillId)) unit.learnSkill(-1, createSkill(skillId, 1), 0);
}
