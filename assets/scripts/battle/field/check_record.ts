import type * as battle from "#scripts/battle/definitions/battle_types";
import { calculateFight } from "#scripts/battle/definitions/calculate_fight";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObject } from "#scripts/entity/game_object";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { fightReportLimit } from "#scripts/protocol/fight_report";
import { pack } from "#scripts/protocol/message_pack";

const { MainFieldType, DungeonTypeLamp, GuildBossType, CorpType } = AppConst;

/** Number of bytes that each hit adds to the record, in addition to its values. */
const HIT_OVERHEAD_BYTES = 5;

/**
 * ID of the boss's controller. The first controller belongs to the player's gloop, and the boss is the only
 * enemy.
 */
const BOSS_CONTROLLER_ID = 2;

/** Record of a fight for the server's check: its start, each hit of an attack, and its end. */
export class CheckRecord {
  private begin?: Uint8Array;
  private readonly hits: { 1: Uint8Array }[] = [];
  private hitBytes = 0;
  private end?: Uint8Array;

  /** Whether the record has reached its maximum size. The fight itself can go on. */
  get isFull() {
    return this.hitBytes >= fightReportLimit.maxBytes;
  }

  addBegin(field: battle.FightField) {
    const info = new GameEntity.FieldBeginInfo();
    info.FightId = field._fight_id;
    info.FightLevel = field._fight_level;
    info.StartTime = Math.floor(field._start_time);
    info.RandomSeed = field._rand._rand_seed;
    for (const unit of field._units.values()) {
      if (!unit.isPlayer() || unit.isAssistor() || unit.isActor() || !unit._player) continue;
      const player = unit._player;
      info.AttackValue = Math.round(calculateFight(player));
      info.UnitID = unit._unit_sid;
      info.MissProp = player.MissProp?.Value || 0;
      const lineup = player.LineupMgr?.get(MainFieldType);
      if (lineup) info.ExtendUnitIDs = lineup.GloopIds.values().filter(Boolean).join(",");
    }
    const [monster] = field._corp_units[CorpType.Opposite - 1].values();
    const row = monster && ConfigLoad.NpcAttributeData.getDataById(monster._unit_sid);
    if (monster) info.MonsterID = monster._unit_sid;
    if (row) {
      info.MonsterAttack = row.Attack * (field._fight_controller?.getFieldStateData()?.ATKPower ?? 1);
      info.MonsterHp = row.Hp;
    }
    this.begin = toSnapshot(info);
  }

  addHit(info: GameObject) {
    const snapshot = toSnapshot(info);
    this.hits.push({ 1: snapshot });
    this.hitBytes += snapshot.length + HIT_OVERHEAD_BYTES;
  }

  addEnd(field: battle.FightField) {
    const player = field._fight_controller?._unit?._player;
    const info = new GameEntity.FieldEndInfo();
    info.FightId = field._fight_id;
    info.EndTime = Math.floor(field.getFiedTime());
    if (player) {
      info.AttackValue = Math.round(calculateFight(player));
      info.MissProp = player.MissProp?.Value || 0;
    }
    for (const [skillId, cooldown] of field._min_skill_cds) info.MinSkillCDs.add(skillId, cooldown);
    this.end = toSnapshot(info);
  }

  /** Returns the record in the server's format. */
  pack() {
    const { begin, hits, end } = this;
    return pack({ 0: begin, ...(hits.length > 0 ? { 1: hits } : {}), 2: end });
  }
}

/** Returns the damage to the boss of the Lamp Trial or of a guild; 0 in other fights. */
export function getBossDamage(field: battle.FightField, type: number) {
  if (type !== DungeonTypeLamp && type !== GuildBossType) return 0;
  const boss = field._controllers.get(BOSS_CONTROLLER_ID);
  if (boss) return boss._unit?.getDamagedHp() ?? 0;
  return type === DungeonTypeLamp ? field.getLampAllHp() : 1;
}

function toSnapshot(record: GameObject) {
  return encodeSnapshot(record.MsgWriteAll());
}
