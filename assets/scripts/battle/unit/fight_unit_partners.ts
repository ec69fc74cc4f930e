import { propRegistMap } from "#scripts/battle/client/prop_regist_map";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { PARTNER_OFFSETS } from "#scripts/battle/definitions/fight_const";
import { EDeathState } from "#scripts/battle/definitions/fight_enum";
import { EEventType } from "#scripts/battle/definitions/skill_enum";
import { GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { FightUnitWalk } from "./fight_unit_walk";
import { UnitSkill } from "./unit_skill";

type Unit = battle.FightUnit;

export interface PartnerSetup {
  data: { ID: number; UnitID: number };
  idx: number;
  props: Readonly<Record<string, number>>;
  moveSpeed: number;
}

/** The pets that follow a gloop into battle. */
export class FightUnitPartners extends FightUnitWalk {
  /** IDs of the skills that all pets of the gloop learn in addition to their own. */
  _parnter_skill_list: number[] = [];
  /** Attack from which the pets' attack is calculated; null: the one in the player's record. */
  partnerBaseAttack: number | null = null;

  addPartnerUnit(this: Unit) {
    const slots = this._player?.PartnerManager?.BattleRecord;
    if (!slots) return;
    for (const key of slots.keys()) {
      const index = Number(key) - 1;
      if (PARTNER_OFFSETS[index] !== undefined) createPartner(this, index, Number(slots.get(key)) || 0);
    }
    raisePartnerChange(this);
  }

  addOnePartnerUnit(this: Unit, index: number, partnerId: number): Unit | undefined {
    const partner = createPartner(this, index, partnerId);
    if (!partner) return undefined;
    partner._cur_pos = this._cur_pos + (PARTNER_OFFSETS[index] ?? 0) * this._move_dir;
    raisePartnerChange(this);
    return partner;
  }

  removeParnterUnit(this: Unit, index: number): Unit | undefined {
    const partner = this._unit_controller?._partner_list[index];
    if (!partner) return undefined;
    partner._unit_controller = null;
    this._fight_field.removeFightUnit(partner);
    raisePartnerChange(this);
    return partner;
  }

  /** Updates the attack of pets whose level has risen. */
  raisePartners(this: Unit) {
    for (const partner of this._unit_controller?._partner_list ?? []) {
      const partnerShare = partner && getAttackShare(this._player, partner._partner_id);
      if (!partnerShare) continue;
      partner._props.AttackValue *= partnerShare / partner.partnerShare;
      partner.partnerShare = partnerShare;
    }
  }

  initPartnerUnit(this: Unit, setup: PartnerSetup, corp: number, owner: Unit, unitId: number) {
    const { data, idx, props, moveSpeed } = setup;
    this._partner_id = data.ID;
    this._corp_id = corp;
    this._move_dir = owner._move_dir;
    this._unit_id = unitId;
    this._owner_unit_id = owner._unit_id;
    this._partner_idx = idx;
    this._skill_handler.initSkillHandlerContainer(this._fight_field);
    this._unit_dead_state = EDeathState.EUnit_Alive;
    this._props.CorpId = corp;
    if (owner._unit_controller) owner._unit_controller._partner_list[idx] = this;
    this._unit_sid = data.UnitID;
    this.initFightProp(props);
    this._props.PartnerAtkSpeed = owner._props.PartnerAtkSpeed;
    this._props.MoveSpeed = moveSpeed;
    this._unit_controller = owner._unit_controller;
    this._props.LuckyCritDmgProp = 1;
  }

  addPartnerSkill(this: Unit, skillId: number, level: number) {
    const row = ConfigLoad.SkillData.getDataById(skillId);
    if (this.isPartner() || !row) return;
    this._parnter_skill_list.push(skillId);
    for (const partner of this._unit_controller?._partner_list ?? [])
      if (partner && !partner.isDead()) partner.learnSkill(-1, new UnitSkill(skillId, level, row.GroupID), 0);
  }

  removePartnerSkill(this: Unit, skillId: number) {
    if (this.isPartner()) return;
    const index = this._parnter_skill_list.indexOf(skillId);
    if (index >= 0) this._parnter_skill_list.splice(index, 1);
    for (const partner of this._unit_controller?._partner_list ?? []) {
      const skill = partner?.findSkill(skillId);
      if (skill) partner?.removeSkill(skill._skill_index);
    }
  }

  setBornPos(this: Unit, corp: number, position: number): number {
    this._corp_id = corp;
    this._cur_pos = position;
    this._move_dir = corp === AppConst.CorpType.Self ? 1 : -1;
    if (this.isPartner() || !this.isPlayer()) return position;
    for (const partner of this._unit_controller?._partner_list ?? []) {
      if (!partner) continue;
      partner._move_dir = this._move_dir;
      partner._cur_pos = position + PARTNER_OFFSETS[partner._partner_idx] * this._move_dir;
    }
    return position;
  }

  getParnterPos(this: Unit, index: number): number {
    const owner = this.isPartner() ? this._fight_field.getFightUnit(this._owner_unit_id) : undefined;
    return owner && PARTNER_OFFSETS[index] !== undefined
      ? owner._cur_pos + PARTNER_OFFSETS[index] * owner._move_dir
      : -1;
  }
}

function getAttackShare(player: GamePlayer | null, partnerId: number) {
  const level = player?.PartnerManager.Partners.get(partnerId)?.Level;
  const data = ConfigLoad.PartnerData.getOne(partnerId);
  return level && data ? (level - 1) * data.PetAttackA + data.PetAttackB : 0;
}

function createPartner(owner: Unit, index: number, partnerId: number): Unit | undefined {
  const player = owner._player;
  const ownedPartner = partnerId ? player?.PartnerManager.Partners.get(partnerId) : undefined;
  const data = ownedPartner && ConfigLoad.PartnerData.getOne(partnerId);
  const unitRow = data && ConfigLoad.UnitData.getDataById(data.UnitID);
  if (!player || !ownedPartner || !data || !unitRow) return undefined;
  const partnerShare = getAttackShare(player, partnerId);
  const getValue = (name: string) => getPlayerProp(player, name)?.Value ?? 0;
  const props: Record<string, number> = {
    attack: partnerShare * (owner.partnerBaseAttack ?? getValue("AttackProp")),
    as: data.PetAttackSpeed,
    crit: getValue("CritProp"),
    critDmg: getValue("CritDmgProp"),
  };
  for (const name of Object.keys(propRegistMap))
    props[name] = (owner._props as unknown as Record<string, number>)[name];
  const setup = { data, idx: index, props, moveSpeed: owner._props.MoveSpeed };
  const field = owner._fight_field;
  const partner = field.createFightUnitPartner(setup, owner, data.UnitID, owner._corp_id, index);
  if (!partner) return undefined;
  partner.partnerShare = partnerShare;
  for (const skillId of [...unitRow._skills, ...owner._parnter_skill_list]) {
    const row = ConfigLoad.SkillData.getDataById(skillId);
    if (row) partner.learnSkill(-1, new UnitSkill(skillId, 1, row.GroupID), row.BeginCD);
  }
  return partner;
}

function raisePartnerChange(owner: Unit) {
  const change = new GameEvent(EEventType.EEventType_ParnterChange, owner._unit_id, 0);
  owner._fight_field._event_manager.raiseEvent(change);
}
