import { getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { AppConst } from "#scripts/protocol/app_const";
import { EffectSkinManager } from "./effect_skin_manager";
import { getOwnAppearanceId } from "./view_role";

const { ParternNormalAttckId, PlayerNormalAttckId, ActorNormalAttckId } = AppConst;
const NORMAL_ATTACKS: readonly number[] = [ParternNormalAttckId, PlayerNormalAttckId, ActorNormalAttckId];

/** Skins of the roles in a fight and of their skills. */
export class FightSkins {
  readonly roles = new Set<number>();
  readonly effects = new Set<string>();

  addSkill(skillId: number) {
    for (const skin of ConfigLoad.SkillData.getDataById(skillId)?._skin_ids ?? []) this.addEffect(skin);
    return this;
  }

  addEffect(skinId: string | undefined) {
    if (!skinId) return this;
    this.effects.add(skinId);
    const summonedRoleId = EffectSkinManager.getSkill(skinId)?.callRoleId;
    if (summonedRoleId) this.roles.add(summonedRoleId);
    return this;
  }

  addRoleAndEffects(unitId: number) {
    const row = ConfigLoad.UnitData.getDataById(unitId);
    if (!row) {
      Log.e("[FightAssets]", "udata is null ", unitId);
      return this;
    }
    this.roles.add(row.SkinID);
    for (const skillId of row._skills) {
      if (NORMAL_ATTACKS.includes(skillId)) this.addEffect(row.AttackSkinId);
      else this.addSkill(skillId);
    }
    return this;
  }

  addGloop(gloopId: number, includesAttack = true) {
    const row = ConfigLoad.UnitData.getDataById(getOwnAppearanceId(gloopId));
    if (row) this.roles.add(row.SkinID);
    if (includesAttack) this.addEffect(row?.AttackSkinId);
    for (const skillId of getGloopSkillIds(gloopId)) this.addSkill(skillId);
    return this;
  }

  addPartner(partnerId: number) {
    return this.addRoleAndEffects(getPartnerUnitId(partnerId));
  }

  addRelic(relicId: number) {
    const skins = getFeature("gamedata_remains").getInfoById(relicId)?.SkillSkinId || "";
    for (const skin of skins.split(";")) this.addEffect(skin);
    return this;
  }

  addMount(mountId: number) {
    return this.addSkill(ConfigLoad.SeniorMountConfigData.getOne(mountId)?.Skill ?? 0);
  }

  /** Adds a mount from a replay, which contains the mount's group and stars. */
  addReportMount(mountGroupId: number, star?: number) {
    return this.addSkill(ConfigLoad.SeniorMountConfigData.getSkinMountSkillId(mountGroupId, star));
  }

  /**
   * Adds the skills, relics and pets that the player brings into each fight, except the gloops' own skills.
   */
  addPlayer(gloopSkillIds: ReadonlySet<number>) {
    for (const skill of GameDataPlayer.getGamePlayer().SkillManager?.takeEffectSkills.values() ?? []) {
      if (skill.ID !== PlayerNormalAttckId && !gloopSkillIds.has(skill.ID)) this.addSkill(skill.ID);
    }
    for (const relicId of getFeature("gamedata_remains").getBattleRecord().values()) this.addRelic(relicId);
    return this.addWornPartners();
  }

  addWornPartners() {
    for (const partnerId of getFeature("gamedata_partner").getWearPartners().values())
      this.addPartner(partnerId);
    return this;
  }
}

export function getGloopSkillIds(gloopId: number): number[] {
  return GameDataRole.getGloopSkill(gloopId);
}

export function getAttackSkin(gloopId: number) {
  return ConfigLoad.UnitData.getDataById(getOwnAppearanceId(gloopId))?.AttackSkinId;
}

function getPartnerUnitId(partnerId: number) {
  return ConfigLoad.PartnerData.getOne(partnerId)?.UnitID ?? partnerId;
}

/** Whether a skill is one of the gloop's own, whatever its level. */
export function isOwnSkill(skillId: number, gloopId: number) {
  const getGroup = (id: number) => Math.floor(id / 1000);
  return getGloopSkillIds(gloopId).some((id) => getGroup(id) === getGroup(skillId));
}
