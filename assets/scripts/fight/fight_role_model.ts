import { Notifier, NotifierCenter } from "#scripts/client_core/events/notifier";
import { type BusinessModules, getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { type RoleSkin, RoleSkinManager } from "#scripts/commons/heroes/role_skin_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { EffectSkinManager, type SkillSkin } from "./effect_skin_manager";
import { Counter } from "./fight_counter";
import { FDAdapter } from "./fight_device_adapter";
import { FightEventType } from "./fight_events";
import { FightManager } from "./fight_manager";
import type { Change, RoleEnter, RoleOut, RoleUpdate, ViewId } from "./fight_messages";
import { RoleEvent } from "./role_events";

/** Data for starting an effect. */
export interface EffectEntry {
  /** Unique until the game restarts. */
  id: number;
  /** State that the effect belongs to. It ends with the state. */
  uniqueID?: string;
  time: number;
  actionId: string;
  effectId: string;
  priorityLvl: number;
  explain: Pick<SkillSkin, "z"> & Partial<SkillSkin>;
  skillIdx?: number;
  skillId?: string;
  skillInfo?: string;
  from: ViewId | undefined;
  target: ViewId | undefined;
  scale?: number;
  repeatCnt?: number;
  x?: number;
  y?: number;
}

interface RoleOwner {
  onMsgRoleOut(out: RoleOut): void;
  onMsgEffectEnter(entry: EffectEntry): void;
}

/** Attacks shorter than this many seconds show no effect if `closeNearAttackEff` is on. */
const MIN_ATTACK_SECONDS = 0.12;

let lastEffectId = 0;

function createDefaults() {
  return {
    id: undefined as ViewId | undefined,
    sid: 0,
    teamId: 0,
    dir: 1,
    skinId: 0,
    maxHp: 0,
    hp: 0,
    dmaxHp: { value: 0, info: "" } as Change,
    dhp: { value: 0, info: "" } as Change,
    time: 0,
    lifeTime: 0,
    hero: false,
    x: 0,
    y: 0,
    modelScale: 1,
    hideHp: false,
    hpBarType: 0,
    hpCount: 0,
    isAssistor: false,
    wingGroupId: 0,
    wingSeniorId: 0,
    fashionId: 0,
    wingOffset: [0, 0],
    isActor: false,
    mountId: 0,
    from: undefined as ViewId | undefined,
    skinConfig: undefined as RoleSkin | undefined,
    spineRes: "",
    wingSpineRes: "",
    mountSpineRes: undefined as ReturnType<BusinessModules["GameDataMount"]["getSpineInfo"]> | undefined,
    skillInfo: {} as Record<string, unknown>,
  };
}

export interface FightRoleProps extends ReturnType<typeof createDefaults> {}

/** A unit as the fight's view shows it. It notifies its node, its bars and its effects of changes. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: `reset` sets all of these fields
export class FightRoleModel {
  notifier = new NotifierCenter("FightRoleModel");
  fightModel: RoleOwner | undefined = undefined;
  /** Attacks whose effects haven't started yet. */
  private readonly pendingAttacks = new Set<() => void>();
  private readonly lifeCall = () => {
    if (this.id !== undefined)
      this.fightModel?.onMsgRoleOut({ id: this.id, hp: 0, isAssistor: this.isAssistor });
  };

  constructor() {
    this.reset();
  }

  setFightModel(model: RoleOwner) {
    this.fightModel = model;
  }

  enter(payload: RoleEnter) {
    Object.assign(this, payload);
    this.skinConfig = RoleSkinManager.getConfig(this.skinId);
    this.spineRes = this.skinConfig?.spine ?? "";
    const { x, y } = this.skinConfig?.wingOffset ?? { x: 0, y: 0 };
    this.wingOffset = [x, y];
    this.wingSpineRes = this.findWingPath();
    this.mountSpineRes = this.mountId ? getFeature("GameDataMount").getSpineInfo(this.mountId) : undefined;
    if (this.mountSpineRes) this.y = this.mountSpineRes.offsetY;
    FightManager.clearTimeout(this.lifeCall);
    if (this.lifeTime > 0) FightManager.setTimeout(this.lifeCall, this.lifeTime * 1000);
  }

  update(payload: RoleUpdate) {
    const { evt, hp, maxHp, dhp, dmaxHp } = payload;
    if (hp !== undefined) this.hp = hp;
    if (maxHp !== undefined) this.maxHp = maxHp;
    if (dhp) this.dhp = dhp;
    if (dmaxHp) this.dmaxHp = dmaxHp;
    this[`on${evt}`](payload);
    // Testers' hits don't come from a real fight, so reduce the health here.
    if (payload._test && dhp) this.hp -= dhp.value;
  }

  reset() {
    FightManager.clearTimeout(this.lifeCall);
    for (const blow of this.pendingAttacks) FightManager.clearTimeout(blow);
    this.pendingAttacks.clear();
    Object.assign(this, createDefaults());
  }

  destroy() {
    this.reset();
    // Removes all listeners of this role.
    this.notifier = new NotifierCenter("FightRoleModel");
    this.fightModel = undefined;
  }

  isEnmy() {
    return this.teamId !== 0;
  }

  isMonster() {
    return !!this.sid && Number(String(this.sid).slice(0, 2)) === AppConst.MonsterStartId;
  }

  getMonsterType() {
    return this.isMonster() ? (ConfigLoad.NpcAttributeData.getDataById(this.sid)?.NPCType ?? null) : null;
  }

  getHpBarType() {
    return this.hpBarType || 0;
  }

  getHpProgress(): [hp: number, maxHp: number] {
    return [this.hp, this.maxHp];
  }

  getSkinScale() {
    return (this.skinConfig?.scale || 1) * (this.modelScale || 1);
  }

  setSkillInfo(key: string, value: unknown) {
    this.skillInfo[key] = value;
  }

  getSkillInfo(key: string) {
    return this.skillInfo[key];
  }

  updateSkillInfo(key: string, value: unknown) {
    this.setSkillInfo(key, value);
  }

  onSkill(payload: RoleUpdate) {
    const skin = EffectSkinManager.getSkill(payload.skinId ?? "");
    if (!skin) return;
    this.startSkill(payload, skin, payload.skinId);
    const second = skin.addSkillSkin ? EffectSkinManager.getSkill(skin.addSkillSkin) : undefined;
    if (second) this.startSkill(payload, second, skin.addSkillSkin);
    // If this is a cast and not a state, the attacker plays its attack animation as well.
    const { interval = -1 } = payload;
    if (interval >= 0) this.notifier.trigger(RoleEvent.RoleSkill, { type: "attack", time: interval });
  }

  onAttack(payload: RoleUpdate) {
    const skin = EffectSkinManager.getSkill(payload.skinId ?? "");
    const { interval = -1, time = 0 } = payload;
    if (interval <= 0) return this.sendAttack(payload, skin);
    this.notifier.trigger(RoleEvent.RoleSkill, { type: "attack", time: interval });
    const attack = () => {
      this.pendingAttacks.delete(attack);
      this.sendAttack({ ...payload, time: time - interval }, skin);
    };
    this.pendingAttacks.add(attack);
    FightManager.setTimeout(attack, interval * 1000);
  }

  onHitted(payload: RoleUpdate) {
    this.notifier.trigger(RoleEvent.RoleHitted, this);
    this.notifier.trigger(RoleEvent.RoleHp, { dhp: this.dhp });
    const ownEffect = this.skinConfig?.beHitEffectId;
    if (ownEffect && Counter.GetCount(ownEffect) <= FDAdapter.getNumber("$effBeHitMaxCount"))
      this.startHit(ownEffect, 0);
    const skin = payload.skinId ? EffectSkinManager.getSkill(payload.skinId) : undefined;
    if (!skin) return;
    const stages = skin.skills;
    const stage = Math.min(payload.stageId ?? 1, stages.length) - 1;
    const shown = payload.isCall ? EffectSkinManager.getSkill(stages[stage]?.skill ?? "") : skin;
    if (shown?.hitEffId && !FDAdapter.isOn("$closeEffect"))
      if (Counter.GetCount(shown.hitEffId) <= FDAdapter.getNumber("$effHitMaxCount"))
        this.startHit(shown.hitEffId, skin.priorityLevel);
    if (shown?.hitShakeId) Notifier.trigger(FightEventType.Notice_startShark, shown.hitShakeId);
  }

  onHealed() {
    this.notifier.trigger(RoleEvent.RoleHp, { dhp: this.dhp });
  }

  onProp(payload: RoleUpdate) {
    if (this.isHelper(payload)) return;
    const { dhp, dmaxHp, ddmg, dmg = 0, maxDmg = 0, x } = payload;
    const change = { dhp, dmaxHp, ddmg, dmg, maxDmg };
    if (dhp || dmaxHp) this.notifier.trigger(RoleEvent.RoleHp, change);
    else if (ddmg || maxDmg > 0) this.notifier.trigger(RoleEvent.RoleDmgHandler, change);
    if (!x) return;
    this.x = x;
    this.notifier.trigger(RoleEvent.RolePox, { x });
  }

  onMove(payload: RoleUpdate) {
    const { x = 0, time = 0 } = payload;
    if (!this.isHelper(payload)) this.notifier.trigger(RoleEvent.RoleMove, { x, time });
  }

  onStopMove(payload: RoleUpdate) {
    if (!this.isHelper(payload)) this.notifier.trigger(RoleEvent.RoleStopMove, { x: payload.x ?? 0 });
  }

  onTransfiguration(payload: RoleUpdate) {
    this.notifier.trigger(RoleEvent.RoleTrans, payload);
  }

  onFly(payload: RoleUpdate) {
    if (!this.isHelper(payload)) this.notifier.trigger(RoleEvent.RoleFly, payload);
  }

  onBack(payload: RoleUpdate) {
    if (!this.isHelper(payload)) this.notifier.trigger(RoleEvent.RoleBack, payload);
  }

  onWords(payload: RoleUpdate) {
    if (!this.isHelper(payload)) this.notifier.trigger(RoleEvent.RoleShowWords, payload);
  }

  onWing({ wingGroupId = 0, wingSeniorGroupId = 0 }: RoleUpdate) {
    this.wingGroupId = wingGroupId;
    // Look up the figure's ID, which depends on the stars. The fight only passes the senior wing's item ID.
    this.wingSeniorId = wingSeniorGroupId
      ? getFeature("GameDataWing").getIdBySeniorGroupId(wingSeniorGroupId)
      : 0;
    this.wingSpineRes = this.findWingPath();
    this.notifier.trigger(RoleEvent.RoleWingChange);
  }

  onMount({ mountId = 0 }: RoleUpdate) {
    this.mountId = mountId;
    this.mountSpineRes = mountId ? getFeature("GameDataMount").getSpineInfo(mountId) : undefined;
    this.notifier.trigger(RoleEvent.RoleMountChange);
    const y = this.mountSpineRes?.offsetY ?? 0;
    if (y === this.y) return;
    this.y = y;
    this.notifier.trigger(RoleEvent.RolePox, { y });
  }

  sendAttack(payload: RoleUpdate, skin: SkillSkin | undefined) {
    if (this.id === undefined) return;
    if (!this.fightModel || !skin?.effectId) return Log.e("[Fight]", "sendAttack ", payload.skinId);
    const time = payload.time ?? 0;
    if (skin.effectId === "default" || (SystemInfo.closeNearAttackEff && time < MIN_ATTACK_SECONDS)) return;
    this.fightModel.onMsgEffectEnter({
      id: ++lastEffectId,
      time,
      actionId: skin.actionId,
      effectId: skin.effectId,
      priorityLvl: skin.priorityLevel,
      explain: skin,
      skillInfo: "attack",
      from: this.id,
      target: payload.target,
      scale: payload.scale,
    });
  }

  /**
   * Whether the role or the update belongs to a helper. Helpers don't move by themselves and can't be hit.
   */
  private isHelper({ isAssistor }: RoleUpdate) {
    return this.isAssistor || !!isAssistor;
  }

  private startSkill(payload: RoleUpdate, skin: SkillSkin, skillId: string | undefined) {
    this.fightModel?.onMsgEffectEnter({
      id: ++lastEffectId,
      uniqueID: payload.uniqueID,
      time: payload.time ?? 0,
      actionId: skin.actionId,
      effectId: skin.effectId,
      priorityLvl: skin.priorityLevel,
      explain: skin,
      skillIdx: payload.skillIdx,
      skillId,
      skillInfo: skin.skillId,
      from: this.id,
      target: payload.target,
      scale: payload.scale,
      repeatCnt: payload.repeatCnt,
    });
  }

  private startHit(effectId: string, priorityLvl: number) {
    this.fightModel?.onMsgEffectEnter({
      id: ++lastEffectId,
      time: 0,
      actionId: "effect",
      effectId,
      priorityLvl,
      explain: { z: EffectSkinManager.DEF.effectZ },
      from: this.from,
      target: this.id,
    });
  }

  private findWingPath() {
    if (!this.wingGroupId) return "";
    const data = getFeature("GameDataWing");
    return (
      (this.wingSeniorId > 0
        ? data.getSeniorSpinPathByWingSeniorId(this.wingSeniorId)
        : data.getSpinPath(this.wingGroupId)) ?? ""
    );
  }
}

export interface FightRoleModel extends FightRoleProps {}
