import { CommonBase } from "#scripts/battle/client/client_base";
import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { calculateFight } from "#scripts/battle/definitions/calculate_fight";
import { ESkillResult } from "#scripts/battle/definitions/skill_enum";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObject } from "#scripts/entity/game_object";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { fightReportLimit } from "#scripts/protocol/fight_report";
import { pack } from "#scripts/protocol/message_pack";
import { FieldTables } from "./field_tables";

const { MainFieldType, DungeonTypeLamp, GuildBossType, WorldBossType, CorpType } = AppConst;

/** Fights in which only the damage counts. They are always reported as won. */
const DAMAGE_FIGHTS: readonly number[] = [DungeonTypeLamp, GuildBossType, WorldBossType];

const LAMP_BOSS_ID = 21025001;
/**
 * ID of the boss's controller. The first controller belongs to the player's gloop, and the boss is the only
 * enemy.
 */
const BOSS_CONTROLLER_ID = 2;

/** Number of bytes that each hit adds to the report for the server, in addition to its values. */
const HIT_OVERHEAD_BYTES = 5;

class CheckRecord {
  begin?: Uint8Array;
  end?: Uint8Array;
  readonly hits: { 1: Uint8Array }[] = [];
  private size = 0;

  /** Whether the report for the server has reached its maximum size. The fight itself can go on. */
  get isFull() {
    return this.size >= fightReportLimit.maxBytes;
  }

  addHit(snapshot: Uint8Array) {
    this.hits.push({ 1: snapshot });
    this.size += snapshot.length + HIT_OVERHEAD_BYTES;
  }
}

/** Fields that the app adds to a player, and that aren't part of the stored record. */
interface FightResults {
  /** Coins from fallen enemies since the last call. */
  robTheCoin?: () => number;
  fightLevel?: number;
  hpReward?: number;
  totalDamage?: number;
}

function toSnapshot(record: GameObject) {
  return encodeSnapshot(record.MsgWriteAll());
}

/**
 * Records a fight for the server's check: its start, each hit of an attack, and its end. The same methods
 * notify the presentation.
 */
export abstract class FieldRecord extends FieldTables {
  /** Shortest cooldown that side 1 had, by skill ID. */
  readonly _min_skill_cds = new Map<number, number>();
  private _fight_info = new CheckRecord();

  recordFightBegin() {
    this._fight_info = new CheckRecord();
    const info = new GameEntity.FieldBeginInfo();
    info.FightId = this._fight_id;
    info.FightLevel = this._fight_level;
    info.StartTime = Math.floor(this._start_time);
    info.RandomSeed = this._rand._rand_seed;
    for (const unit of this._units.values()) {
      if (!unit.isPlayer() || unit.isAssistor() || unit.isActor() || !unit._player) continue;
      const player = unit._player;
      info.AttackValue = Math.round(calculateFight(player));
      info.UnitID = unit._unit_sid;
      info.MissProp = player.MissProp?.Value || 0;
      const lineup = player.LineupMgr?.get(MainFieldType);
      if (lineup) info.ExtendUnitIDs = lineup.GloopIds.values().filter(Boolean).join(",");
    }
    const [monster] = this._corp_units[CorpType.Opposite - 1].values();
    const row = monster && ConfigLoad.NpcAttributeData.getDataById(monster._unit_sid);
    if (monster) info.MonsterID = monster._unit_sid;
    if (row) {
      info.MonsterAttack = row.Attack * (this._fight_controller?.getFieldStateData()?.ATKPower ?? 1);
      info.MonsterHp = row.Hp;
    }
    this._fight_info.begin = toSnapshot(info);
    const stageId = this._fight_controller?._cur_fight_controller_id ?? 0;
    notifyView("fightBegin", this._fight_id, stageId, this._fight_time_duration);
  }

  recordAttackDamage(attackId: number, attackerId: number, contextId: number, damage: battle.DamageInfo) {
    const skillId = this.getSkillId(attackId);
    if (attackId > 0) this.addHitToRecord(attackId, attackerId, contextId, damage, skillId);
    this.reportHit(attackId, attackerId, contextId, damage, skillId, damage._stage_id);
  }

  recordAttackDamages(attackId: number, attackerId: number, contextId: number, damages: battle.DamageInfo[]) {
    const skillId = this.getSkillId(attackId);
    if (skillId === 0) return;
    for (const [i, damage] of damages.entries()) {
      this.addHitToRecord(attackId, attackerId, contextId, damage, skillId);
      this.reportHit(attackId, attackerId, contextId, damage, skillId, i + 1);
    }
  }

  recordAttackState(unitId: number, added: number, state: battle.SkillState, leftTime = 0, overlap = 1) {
    const { _skill_state_id: id, _state_sid: sid, _src_skill_sid: skillId } = state;
    if (added) {
      notifyView("AddState", unitId, id, sid, leftTime, state._source_id, skillId, overlap);
      return;
    }
    this.shortenCooldown(unitId, state);
    notifyView("DelState", unitId, id, sid, skillId);
  }

  recordMinSkillCD(skillId: number, cooldown: number) {
    const shortest = this._min_skill_cds.get(skillId);
    if (shortest === undefined || cooldown < shortest) this._min_skill_cds.set(skillId, cooldown);
  }

  recordFightFieldStage() {
    const controller = this._fight_controller;
    const lead = controller?._unit;
    const player = lead?._player;
    const info = new GameEntity.FieldEndInfo();
    info.FightId = this._fight_id;
    info.EndTime = Math.floor(this.getFiedTime());
    if (player) {
      info.AttackValue = Math.round(calculateFight(player));
      info.MissProp = player.MissProp?.Value || 0;
    }
    for (const [skillId, cooldown] of this._min_skill_cds) info.MinSkillCDs.add(skillId, cooldown);
    this._fight_info.end = toSnapshot(info);

    const stage = controller?.getFieldStateData();
    if (CommonBase.send2Server && controller && lead && stage) this.sendCheck(lead, stage.Type);
    this._fight_info = new CheckRecord();
    this._min_skill_cds.clear();
  }

  /**
   * Returns the health of one bar of the boss in the Lamp Trial; undefined after the last bar. Levels begin
   * at 1.
   */
  getLampHp(level: number): number | undefined {
    const row = ConfigLoad.ZonesAttPowerConfigData.getOne(level);
    const power = this._fight_controller?.getFieldStateData()?.HPPower ?? 1;
    return row && (ConfigLoad.NpcAttributeData.getDataById(LAMP_BOSS_ID)?.Hp ?? 0) * power * row.LampHPPower;
  }

  /** Returns the total health of the boss in the Lamp Trial, in all its bars. */
  getLampAllHp(): number {
    let sum = 0;
    for (let level = 1; ; level++) {
      const bar = this.getLampHp(level);
      if (bar === undefined) return sum;
      sum += bar;
    }
  }

  get reportedResult(): number {
    const type = this._fight_controller?.getFieldStateData()?.Type ?? 0;
    return DAMAGE_FIGHTS.includes(type) ? CorpType.Self : this._fight_result;
  }

  /** Packs the start, the hits and the end of the fight for the server's check. */
  protected packRecord() {
    const { begin, hits, end } = this._fight_info;
    return pack({ 0: begin, ...(hits.length > 0 ? { 1: hits } : {}), 2: end });
  }

  protected sendCheck(lead: battle.FightUnit, type: number) {
    const player = lead._player as (GamePlayer & FightResults) | null;
    const boss = this._controllers.get(BOSS_CONTROLLER_ID);
    let damage = 0;
    if (type === DungeonTypeLamp) damage = boss ? (boss._unit?.getDamagedHp() ?? 0) : this.getLampAllHp();
    if (type === GuildBossType) damage = boss ? (boss._unit?.getDamagedHp() ?? 0) : 1;
    if (player && type === DungeonTypeLamp) {
      player.fightLevel = this._fight_level;
      player.hpReward = damage;
    }
    if (player && type === GuildBossType) player.totalDamage = damage;
    CommonBase.send2Server?.(lead._props.PlayerUid, ClientProtocols.FightDataCheck.protoId, [
      this.reportedResult,
      this._fight_controller?._cur_fight_controller_id,
      lead._kill_count,
      (type === MainFieldType && player?.robTheCoin?.()) || 0,
      damage,
      this.packRecord(),
    ]);
  }

  private getSkillId(attackId: number) {
    return (attackId > 0 && this._attacks.get(attackId)?._u_skill?._skill_sid) || 0;
  }

  /** Returns one hit in the server's format. */
  getAttackDamageInfo(
    attackId: number,
    attackerId: number,
    contextId: number,
    damage: battle.DamageInfo,
    skillId: number,
    attacker: battle.ActingUnit,
  ) {
    const info = new GameEntity.AttackDamageInfo();
    info.AttackId = attackId;
    info.StartTime = Math.floor(this.getFiedTime());
    info.AttackerId = attackerId;
    info.SkillSid = skillId;
    info.ContextId = contextId;
    info.TargetId = damage._target_id;
    info.DamageSum = damage._damage_sum;
    info.DamageResult = damage._damage_result;
    if (attacker?.isPlayer() || attacker?.isPartner()) {
      info.StageId = damage._stage_id;
      info.AttackState = this._attacks.get(attackId)?._attack_state ?? 0;
      info.PantertId = attacker.isPartner() ? attacker._partner_id : -1;
    }
    const isBleed = damage._damage_result === ESkillResult.ESkillResult_BLEED;
    info.CorpId = attacker?._corp_id ?? (isBleed ? damage._src_corp_id : CorpType.Self);
    info.DamageBack = damage._damage_back;
    return info;
  }

  protected addHitToRecord(
    attackId: number,
    attackerId: number,
    contextId: number,
    damage: battle.DamageInfo,
    skillId: number,
  ) {
    if (this._fight_info.isFull) return;
    const attacker = this._units.get(attackerId);
    const info = this.getAttackDamageInfo(attackId, attackerId, contextId, damage, skillId, attacker);
    this._fight_info.addHit(toSnapshot(info));
  }

  protected reportHit(
    attackId: number,
    attackerId: number,
    contextId: number,
    damage: battle.DamageInfo,
    skillId: number,
    stage: number,
  ) {
    const {
      _target_id: targetId,
      _rdamage_sum: lostHealth,
      _damage_result: result,
      _damage_back: back,
    } = damage;
    const skin = FightUtility.getAssignedSkillSkinIdx(skillId, this._units.get(attackerId));
    const show = (from: number, to: number, amount: number, kind: ESkillResult) =>
      notifyView("AttackDamage", attackId, skillId, from, contextId, to, stage, amount, kind, skin);
    show(attackerId, targetId, lostHealth, result);
    if (back > 0) show(targetId, attackerId, back, ESkillResult.ESkillResult_BACK);
  }

  /** Makes a cooldown end earlier if it begins with the end of a state, and the state ends early. */
  protected shortenCooldown(unitId: number, state: battle.SkillState) {
    const unit = this._units.get(unitId);
    const skillId = state._src_skill_sid;
    const ready = unit?._skill_cooldowns.get(skillId) ?? 0;
    const now = this.getFiedTime();
    if (!unit || ready <= 0 || state._state_end_time <= now) return;
    const remainingMs = ready - state._state_end_time;
    if (remainingMs <= 0) return;
    unit._skill_cooldowns.set(skillId, now + remainingMs);
    this.recordSkillCoolDown(unit, skillId, remainingMs, 0);
    notifyView("SkillCooldown", unitId, skillId, remainingMs, 0, this.asFightField);
  }
}
