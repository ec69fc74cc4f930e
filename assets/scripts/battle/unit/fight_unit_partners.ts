import { propRegistMap } from "#scripts/battle/client/prop_regist_map";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { EEventType } from "#scripts/battle/definitions/skill_enum";
import { GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { UnitSkill } from "./unit_skill";

type Unit = battle.FightUnit;

export interface PartnerSetup {
  data: { ID: number; UnitID: number };
  idx: number;
  props: Readonly<Record<string, number>>;
  moveSpeed: number;
}

export function getAttackShare(player: GamePlayer | null, partnerId: number) {
  const level = player?.PartnerManager.Partners.get(partnerId)?.Level;
  const data = ConfigLoad.PartnerData.getOne(partnerId);
  return level && data ? (level - 1) * data.PetAttackA + data.PetAttackB : 0;
}

export function createPartner(owner: Unit, index: number, partnerId: number): Unit | undefined {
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

export function raisePartnerChange(owner: Unit) {
  const change = new GameEvent(EEventType.EEventType_ParnterChange, owner._unit_id, 0);
  owner._fight_field._event_manager.raiseEvent(change);
}
