import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type { FightField, FightUnit } from "#scripts/battle/definitions/battle_types";
import { PARTNER_OFFSETS } from "#scripts/battle/definitions/fight_const";
import {
  ECastUnitType,
  EControlFlag,
  ESkillResult,
  ESkillStateType,
} from "#scripts/battle/definitions/skill_enum";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RoleSkinManager } from "#scripts/commons/heroes/role_skin_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { DebugFightInfo } from "./debugdata_fight_info_display";
import { FightEventType } from "./fight_events";
import { FightFieldPlayer, type UnitEntry } from "./fight_field_player";
import { type FightKinds, LINEUP_DUELS, ROUND_FIGHTS } from "./fight_kinds";
import { type ChangeKind, NO_CHANGE } from "./fight_messages";
import { getAppearanceId } from "./view_role";

const { CorpType } = AppConst;

const HIDDEN_EFFECT = "skill_wangzi_fanu";
const MIRRORED_SHIELD_EFFECT = "buff_xianglong_hudun";
const TRANSFIGURATION_STATE_ID = 911102001;
const LASTING_GROUP_ID = 910014;
const ENDLESS_SECONDS = 100000;

const PLAYER_ATTACK_ID = 910001001;
const PARTNER_ATTACK_ID = 912001001;
const ACTOR_ATTACK_ID = 910002001;

/** Fights whose screens show statistics. */
const FIGHTS_WITH_STATISTICS: FightKinds = [...LINEUP_DUELS, ...ROUND_FIGHTS, AppConst.WorldBossType];

const HIT_TAGS: Readonly<Partial<Record<ESkillResult, ChangeKind>>> = {
  [ESkillResult.ESkillResult_LUCKY_CRIT]: "luckyCrit",
  [ESkillResult.ESkillResult_CRITICAL]: "crit",
  [ESkillResult.ESkillResult_BLEED]: "bleed",
  [ESkillResult.ESkillResult_BLOCK]: "block",
};

const { ESkillStateType_Fly, ESkillStateType_Stun, ESkillStateType_Frozen } = ESkillStateType;
const { ESkillStateType_Silence, ESkillStateType_Blinding } = ESkillStateType;

/** Shows how the units of a field fight each other. */
export class FightCombatPlayer extends FightFieldPlayer {
  onAttackBegin(
    _client: number,
    uid: number,
    _sid: number,
    attackId: number,
    skillId: number,
    targetId: number,
    _position: number,
    travelTime: number,
    count: number,
    area: number,
    skin = 0,
  ) {
    this.startGuide();
    const skill = ConfigLoad.SkillData.getDataById(skillId);
    const entry = this.entries.get(uid);
    const ownSkin = skill?._skin_ids[skin];
    if (!skill || !ownSkin || ownSkin === HIDDEN_EFFECT || !entry) return;

    if (entry.isPlayer) Notifier.trigger(FightEventType.SKILL_USED, entry.corp - 1, entry.sid, skillId);
    if (entry.targetX !== undefined) this.snapToPosition(entry, entry.targetX);

    const isCalled = skill._cast_unit_type === ECastUnitType.ECastUnitType_Call;
    const isNormalAttack = [PLAYER_ATTACK_ID, PARTNER_ATTACK_ID, ACTOR_ATTACK_ID].includes(skillId);
    const prepare = skill.PrepareTime / 1000;
    const travel = travelTime / 1000;
    const interval = skill.AttackInterVal / 1000;
    const evt = this.getAttackKind(skill);
    const commonFields = {
      skinId: (isNormalAttack && getAttackSkin(entry)) || ownSkin,
      target: targetId,
      skillId: isCalled ? `atk${attackId}` : undefined,
      scale: (area && skill.AreaParam ? area / skill.AreaParam : 1) * entry.moveDir,
      isAssistor: entry.isAssistor,
    };
    if (skill.DisposableAnimation) {
      this.updateUnit(uid, evt, { ...commonFields, time: prepare + interval * count, interval: prepare });
      return;
    }
    this.updateUnit(uid, evt, {
      ...commonFields,
      time: isCalled ? prepare + interval * count : travel + prepare,
      interval: isCalled ? 0 : prepare,
    });
    const id = this.uid2Eid(uid);
    for (let hit = isCalled ? 0 : 1; hit < count; hit++) {
      const hitUpdate = { ...commonFields, time: travel, interval: -1, skillIdx: isCalled ? hit : 0 };
      this.cache({ m: "RoleUpdate", a: { id, evt, ...hitUpdate } }, prepare + hit * interval);
    }
  }

  onAttackDamage(
    _client: number,
    _attackId: number,
    skillId: number,
    attackerId: number,
    _contextId: number,
    targetId: number,
    stageId: number,
    amount: number,
    result: ESkillResult,
    skin = 0,
  ) {
    if (amount === 0) return;
    const skill = ConfigLoad.SkillData.getDataById(skillId);
    const attacker = this.entries.get(attackerId);
    const target = this.entries.get(targetId);
    const isNormalAttack = skillId === PLAYER_ATTACK_ID || skillId === PARTNER_ATTACK_ID;
    const ownSkin = skill?._skin_ids[skin] ?? skill?.SkinId;
    if (!target?.isAssistor)
      this.updateUnit(targetId, "Hitted", {
        skinId: (isNormalAttack && attacker && getAttackSkin(attacker)) || ownSkin || "",
        stageId,
        isCall: skill?._cast_unit_type === ECastUnitType.ECastUnitType_Call,
        dhp: { value: amount, info: HIT_TAGS[result] ?? "" },
      });
    if (result === ESkillResult.ESkillResult_MISSING) this.onShowWords(0, targetId, "i18n_1046", "miss");
    if (attacker && result === ESkillResult.ESkillResult_BACK)
      this.onShowWords(0, attackerId, "i18n_1061", "back");
    const type = this.getCurrentType();
    if (FIGHTS_WITH_STATISTICS.includes(type)) {
      if (attacker && (attacker.isPlayer || type === AppConst.WorldBossType)) reportDamage(attacker, amount);
      if (target) reportDamageTaken(target, amount);
    }
    if (!DebugFightInfo.enableDebug) return;
    if (attacker?.isSelf) this.reportDebugDamage(attacker, amount, skillId);
    if (target?.isSelf) this.reportDebugDamageTaken(target, amount);
  }

  onAddHp(_client: number, unit: FightUnit, amount: number, source?: FightUnit) {
    if (unit.isAssistor()) return;
    this.updateUnit(unit._unit_id, "Healed", { dhp: { value: amount, info: "heal" } });
    this.updateUnit(unit._unit_id, "Skill", { skinId: "skill_jx", target: unit._unit_id, time: 0.5 });
    if (!source) return;
    const figure = { teamId: source._corp_id - 1, gloopId: source._unit_sid, value: amount };
    if (FIGHTS_WITH_STATISTICS.includes(this.getCurrentType()))
      Notifier.trigger(FightEventType.ARENA_PVP_RECOVER_HP, figure);
    if (DebugFightInfo.enableDebug && source._corp_id === CorpType.Self && source.isPlayer())
      Notifier.trigger(FightEventType.DEBUG_FIGHT_RECOVER_HP, { gloopId: figure.gloopId, value: amount });
  }

  onHpChange(_client: number, unit: FightUnit, hp: number, field?: Pick<FightField, "_fight_level">) {
    if (unit.isAssistor()) return;
    const maxHp = getModifiedFightProp(unit, "HpProp");
    this.reportHealth(unit, { hp, maxHp }, field?._fight_level ?? 0);
    this.updateUnit(unit._unit_id, "Prop", { hp, maxHp, dhp: NO_CHANGE, dmaxHp: NO_CHANGE });
  }

  onAddState(
    _client: number,
    uid: number,
    stateId: number,
    stateSid: number,
    leftTime: number,
    _sourceId: number,
    skillId: number,
    overlap = 1,
  ) {
    const entry = this.entries.get(uid);
    if (entry?.isAssistor) return;
    const time = leftTime < 0 ? ENDLESS_SECONDS : leftTime / 1000;
    if (stateSid === TRANSFIGURATION_STATE_ID) {
      this.updateUnit(uid, "Transfiguration", { target: uid, time });
      return;
    }
    const uniqueID = this.getUniqueId(uid, stateId);
    const show = (skinId: string, options: { scale?: number; repeatCnt?: number } = {}) =>
      this.updateUnit(uid, "Skill", { uniqueID, skinId, time, target: uid, ...options });
    const skill = ConfigLoad.SkillData.getDataById(skillId);
    if (skill?.GroupID === LASTING_GROUP_ID) {
      this.updateUnit(uid, this.getAttackKind(skill), { uniqueID, skinId: skill.SkinId, time, target: uid });
      return;
    }
    const state = ConfigLoad.StateData.getDataById(stateSid);
    if (!state) return;
    const type = state._state_type;
    const skin = entry && getRoleSkin(entry);
    if (type & ESkillStateType_Fly) {
      const height = (Number((state.ShowParam as { y?: number } | undefined)?.y) || 0) + (skin?.flyAdd ?? 0);
      const id = this.uid2Eid(uid);
      this.push({ m: "RoleUpdate", a: { id, evt: "Fly", height, time, target: uid }, imd: true });
      this.onShowWords(0, uid, "i18n_10411", "fly");
    } else if (type & ESkillStateType_Stun) {
      show("skill_xy", { scale: entry?.isBoss ? 1 : 0.8 });
      this.onShowWords(0, uid, "i18n_10412", "stun");
    } else if (type & ESkillStateType_Frozen && entry) {
      show(state.SkinId, { scale: skin?.coverScale ?? 1 });
      this.onShowWords(0, uid, "i18n_10413", "frozen");
    } else {
      if (type & ESkillStateType_Silence) this.onShowWords(0, uid, "i18n_10414", "silence");
      else if (type & ESkillStateType_Blinding) this.onShowWords(0, uid, "i18n_10415", "blinding");
      const scale = state.SkinId === MIRRORED_SHIELD_EFFECT ? entry?.moveDir : undefined;
      if (state.SkinId) show(state.SkinId, { repeatCnt: overlap - 1, scale });
    }
    // This effect ends by its time alone, because `onDelState` doesn't remove it.
    if (state._control_flags & (1 << EControlFlag.EControlFlag_NotDamage)) show("ani_wudi");
  }

  onDelState(_client: number, uid: number, stateId: number, stateSid: number, skillId: number) {
    if (this.entries.get(uid)?.isAssistor) return;
    const state = ConfigLoad.StateData.getDataById(stateSid);
    const isStun = ((state?._state_type ?? 0) & ESkillStateType_Stun) !== 0;
    const lastingSkinId =
      state?.GroupID === LASTING_GROUP_ID && ConfigLoad.SkillData.getDataById(skillId)?.SkinId;
    const skinId = isStun ? "skill_xy" : lastingSkinId || state?.SkinId;
    if (skinId) this.push({ m: "EffectOut", a: { uniqueID: this.getUniqueId(uid, stateId), skinId } });
  }

  /**
   * Shows a text above a unit. A style that isn't a string is ignored, because the battle logic passes its
   * field instead.
   */
  onShowWords(_client: number, uid: number, content: string, style: string | FightField = "") {
    if (!content || this.entries.get(uid)?.isAssistor) return;
    const type = typeof style === "string" ? style : "";
    this.updateUnit(uid, "Words", { info: { info: "words", content, type } });
  }

  onBeatBack(_client: number, uid: number, _stateId: number, distance: number, milliseconds: number) {
    if (this.entries.get(uid)?.isAssistor) return;
    this.updateUnit(uid, "Back", { distance: distance * this.getRateX(), time: milliseconds / 1000 });
  }

  onShowDmgHandler(_client: number, uid: number, show: boolean) {
    if (this.entries.get(uid)?.isAssistor) return;
    this.push({ m: "ShowDmgHandler", a: { id: this.uid2Eid(uid), show } });
  }

  onDmgHandlerChange(
    _client: number,
    uid: number,
    sourceId: number,
    dmg: number,
    maxDmg: number,
    change = 0,
  ) {
    const entry = this.entries.get(uid);
    if (entry?.isAssistor) return;
    this.updateUnit(uid, "Prop", {
      dmg,
      maxDmg,
      ddmg: change === 0 ? NO_CHANGE : { value: change, info: "dmgHandler" },
    });
    if (change >= 0 || sourceId === uid) return;
    // Damage absorbed by a shield counts as well.
    const source = this.entries.get(sourceId);
    if (source?.isPlayer && this.getCurrentType() !== AppConst.WorldBossType) reportDamage(source, -change);
    if (entry) reportDamageTaken(entry, -change);
    if (!DebugFightInfo.enableDebug) return;
    if (source?.corp === CorpType.Self) this.reportDebugDamage(source, -change);
    if (entry?.corp === CorpType.Self) this.reportDebugDamageTaken(entry, -change);
  }

  onSkillCooldown(_client: number, uid: number, skillId: number, cooldownMs: number, attackMs: number) {
    const entry = this.entries.get(uid);
    if (entry?.isPlayer)
      Notifier.trigger(FightEventType.SKILL_COOLDOWN, skillId, cooldownMs, attackMs, entry.corp - 1, uid);
  }

  onChangeSkillCooldown(_client: number, uid: number, skillId: number, change: number) {
    const entry = this.entries.get(uid);
    if (entry?.isPlayer)
      Notifier.trigger(FightEventType.CHANGE_SKILL_CD, skillId, change, entry.corp - 1, uid);
  }

  onClearSkillCooldown(client: number, uid: number, skillId: number) {
    this.onSkillCooldown(client, uid, skillId, 0, 0);
  }

  onRefreshCD(_client: number, unit: FightUnit) {
    if (unit.isPlayer() && unit._corp_id === CorpType.Self) Notifier.trigger(FightEventType.REFRESH_CD);
  }

  onAttackClose() {}
  onAttackFailed() {}

  private getAttackKind(skill: SkillDataConfig) {
    return skill.AttackKind === "near" && !this._data?.AutoMove ? "Attack" : "Skill";
  }

  /** Starts the tutorial with the first attack after the start of the game. */
  private startGuide() {
    const manager = getFeature("GuideManager");
    if (manager.guideTriggered || !SystemInfo.firstGuideTriggerInFight) return;
    manager.guideTriggered = true;
    Notifier.trigger(GameEventType.GUIDE_TRY_START);
  }

  /** Moves a unit and its pets to their position in the fight. */
  private snapToPosition(entry: UnitEntry, x: number) {
    const { isAssistor } = entry;
    this.updateUnit(entry.uid, "StopMove", { x, isAssistor });
    for (const { uid, idx } of this.getPartnersOfCorp(entry.corp)) {
      const beside = x + PARTNER_OFFSETS[idx] * entry.moveDir * this.getRateX();
      this.updateUnit(uid, "StopMove", { x: beside, isAssistor });
    }
  }

  private reportDebugDamage({ sid: gloopId }: UnitEntry, value: number, skillId?: number) {
    const fightType = this.getCurrentType() ?? undefined;
    Notifier.trigger(FightEventType.DEBUG_FIGHT_DAMAGE, { gloopId, value, fightType, skillId });
  }

  private reportDebugDamageTaken({ sid: gloopId }: UnitEntry, value: number) {
    const fightType = this.getCurrentType() ?? undefined;
    Notifier.trigger(FightEventType.DEBUG_FIGHT_BEAR_DMG, { gloopId, value, fightType });
  }

  /** Updates the large health bar, which depends on the kind of fight. */
  protected reportHealth(unit: FightUnit, health: { hp: number; maxHp: number }, fightLv = 0) {
    const isOther = unit._corp_id > CorpType.Self;
    switch (this.getCurrentType()) {
      case AppConst.DungeonTypeCoin:
        if (isOther) Notifier.trigger(FightEventType.COIN_BOSS_HP_CHANGE, health);
        break;
      case AppConst.DungeonTypeLamp:
        if (isOther) Notifier.trigger(FightEventType.LAMP_BOSS_HP_CHANGE, { ...health, fightLv });
        break;
      case AppConst.TournamentType:
        if (!isOther) Notifier.trigger(FightEventType.TOURNAMENT_HP_CHANGE, health);
        break;
      case AppConst.ArenaPVPType:
      case AppConst.GuildGVGType:
      case AppConst.FarmStealType:
      case AppConst.DomainFight:
        Notifier.trigger(FightEventType.ARENA_PVP_HP_CHANGE, { teamId: unit._corp_id - 1, ...health });
        break;
      case AppConst.WestJourney:
      case AppConst.MountType:
        Notifier.trigger(FightEventType.WEST_JOURNEY_HP_CHANGE, { id: unit._unit_sid, ...health });
        break;
      case AppConst.WorldBossType:
        if (isOther) Notifier.trigger(FightEventType.ARENA_PVP_HP_CHANGE, { ...health, fightLv });
    }
  }
}

function reportDamage({ corp, sid }: UnitEntry, value: number) {
  Notifier.trigger(FightEventType.ARENA_PVP_DAMAGE, { teamId: corp - 1, gloopId: sid, value });
}

function reportDamageTaken({ corp, sid }: UnitEntry, value: number) {
  Notifier.trigger(FightEventType.ARENA_PVP_BEAR_DMG, { teamId: corp - 1, gloopId: sid, value });
}

function getAttackSkin({ sid, fashionId }: UnitEntry) {
  return ConfigLoad.UnitData.getDataById(getAppearanceId(sid, fashionId))?.AttackSkinId;
}

function getRoleSkin({ sid }: UnitEntry) {
  const skinId = ConfigLoad.UnitData.getDataById(sid)?.SkinID;
  return skinId ? RoleSkinManager.getConfig(skinId) : undefined;
}
