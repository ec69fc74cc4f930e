import { clock } from "#engine/clock";
import { GameClient } from "#scripts/battle/client/game_client";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import type { FightField, FightUnit } from "#scripts/battle/definitions/battle_types";
import { sumObject } from "#scripts/battle/definitions/check_sums";
import { isBossStage, PARTNER_OFFSETS } from "#scripts/battle/definitions/fight_const";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BIlog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { FightCombatPlayer } from "./fight_combat_player";
import { FightClientEvent, FightEventType } from "./fight_events";
import { RUSH_SECONDS, RUSH_SPEED } from "./fight_field_player";
import { FightManager, fightPlayers } from "./fight_manager";

const { EndReason, MainFieldType, TournamentType, GuildBossType, CorpType } = AppConst;

/** Number of parts that prepare a stage. Each reports once that it is ready. */
const READY_CALL_COUNT = 4;

/** Delay before the old stage is cleared away, as long as the hall takes to cover the fight. */
const CLEAR_DELAY_SECONDS = 1;

/** Shows the fights that run on this device, stage after stage. */
class FightRealtimePlayerClass extends FightCombatPlayer {
  private index = 0;
  private readonly pendingCalls = new Map<number, number>();
  /** Steady time at which a delayed "Clear" is due; 0 if there is none. */
  private clearTime = 0;

  constructor() {
    super();
    Notifier.listen(FightEventType.AUTO_SKILL, this.onAutoSkill, this);
    Notifier.listen(FightEventType.USE_SKILL, this.onUseSkill, this);
    Notifier.listen(GameEventType.ROLE_FASHION_UPDATE, this.updateFashion, this);
    Notifier.listen(FrameEvent.TCP_OPENED, this.resume, this);
    for (const event of [
      FrameEvent.TCP_ERROR,
      FrameEvent.TCP_CLOSE,
      FrameEvent.TCP_ERROR_TIMEOUT,
      FrameEvent.TCP_RECONNECT,
    ])
      Notifier.listen(event, this.pause, this);
  }

  override pause() {
    super.pause();
    GameClient.setPauseFight(true);
    this.notifyPause(true);
  }

  override resume() {
    super.resume();
    GameClient.setPauseFight(false);
    this.notifyPause(false);
  }

  onAutoSkill(on: boolean) {
    Object.assign(GameDataPlayer.getGamePlayer(), { _auto_skill: on });
  }

  onUseSkill(skillId: number) {
    const unit = this._selfUnit;
    const skill = unit?.getUnitSkill(skillId);
    if (skill) unit?._unit_controller?.manualUseSkill(skill);
  }

  override onBegin(client: number, fightId: number, stageId: number, duration: number) {
    ClientMessageHandle.clearSendCacheById(ClientProtocols.FightDataCheck.protoId);
    super.onBegin(client, fightId, stageId, duration);
  }

  onPrepareFight(_client: number, field: FightField, _stageId: number) {
    const index = ++this.index;
    this.pendingCalls.set(index, READY_CALL_COUNT);
    const stage = field._fight_controller?.getFieldStateData();
    Notifier.trigger(FightEventType.PREPARE, (ready: number) => this.onReady(ready, field), index, stage);
  }

  onEnterNext(
    _client: number,
    winner: number,
    unit: FightUnit | null,
    stageId: number,
    nextId: number,
    reason?: number,
  ) {
    this.clearMsgs();
    const stage = ConfigLoad.FieldStateData.getDataById(stageId);
    const next = ConfigLoad.FieldStateData.getDataById(nextId);
    const isWon = reason === undefined && winner === unit?._corp_id;
    if (isWon && unit) this.rushOn(unit, next);
    else Notifier.trigger(FightEventType.END, reason ?? EndReason.Lose, next);
    this.clearTime = 0;
    const isBossNext = isBossStage(next) && next?.Type === MainFieldType;
    if (isBossNext || isBossStage(stage)) {
      this.clearPlayerAndUnits();
      this.cache({ m: "Clear", a: {}, imd: true }, CLEAR_DELAY_SECONDS);
      this.clearTime = clock.steady() + CLEAR_DELAY_SECONDS * 1000;
    } else if (!isWon) this.pushClear();
  }

  /** Whether a victory counts. The tables must be unchanged since they were loaded. */
  onCheckMd5(): boolean {
    const inEffect = this._selfUnit?._player && GameDataPlayer.getGamePlayer().SkillManager.takeEffectSkills;
    if (!SystemInfo.fightCheckMd5 || !inEffect) return true;
    for (const { ID } of inEffect.values()) {
      const row = ConfigLoad.SkillData.getDataById(ID);
      if (row && sumObject(row) !== ConfigLoad.SkillDataSum[ID]) return this.reportCheat("skill_cfg");
    }
    const sumAll = (rows: readonly unknown[]) => rows.reduce<number>((sum, row) => sum + sumObject(row), 0);
    if (sumAll(Object.values(ConfigLoad.PartnerData._cfgs)) !== ConfigLoad.PartnerDataSum)
      return this.reportCheat("partner_cfg");
    if (sumAll(ConfigLoad.NpcAttributeData.cfgs) !== ConfigLoad.NpcDataSum)
      return this.reportCheat("npc_cfg");
    return true;
  }

  onCheat(cheat_type: string, cheat_value: number) {
    BIlog.ga("c_cheat", { cheat_type, cheat_value });
  }

  onChangeRole(unit: FightUnit, isFree: boolean) {
    const target = unit._unit_id;
    this.updateUnit(target, "Skill", { skinId: "ani_huanren", target, time: 2, scale: 1 });
    if (isFree) return;
    this.updateUnit(target, "StopMove", { x: this.convertX(unit._cur_pos) });
    for (const { uid, idx } of this.getPartnersOfCorp(CorpType.Self))
      this.updateUnit(uid, "StopMove", { x: this.convertX(unit._cur_pos + PARTNER_OFFSETS[idx]) });
  }

  onBossDamaged(_client: number, unit: FightUnit, damage: number) {
    if (this.getCurrentType() !== GuildBossType || unit._corp_id <= CorpType.Self) return;
    const { _fight_field: field } = unit;
    const time = field.getFieldRunTime(2) / field._fight_time_duration;
    Notifier.trigger(FightEventType.GUILD_BOSS_DAMAGED, getFeature("GuildManager").getBossLoss(damage, time));
  }

  onRoleRun(speed: number) {
    this._rush = true;
    Notifier.trigger(FightEventType.PLAYER_MOVE_IN_FIGHT, speed);
  }

  /**
   * Restarts the main line when one of its gloops changes its costume. Otherwise the fight would keep showing
   * the old one.
   */
  updateFashion({ gloopId }: { gloopId: number }) {
    if (this.getCurrentType() !== MainFieldType) return;
    if (GameDataLineup.getLineByType(MainFieldType).includes(gloopId))
      GameDataLineup.handleLineUpChange(undefined, MainFieldType);
  }

  /** Reports a pause of the live fight, unless a replay is running, because replays need no connection. */
  private notifyPause(paused: boolean) {
    if (FightManager._fieldPlayer !== fightPlayers.report)
      Notifier.trigger(FightClientEvent.PauseStateChange, paused);
  }

  private onReady(index: number, field: FightField) {
    const callsLeft = (this.pendingCalls.get(index) ?? 0) - 1;
    this.pendingCalls.set(index, callsLeft);
    if (callsLeft !== 0) return;
    this.pendingCalls.delete(index);
    if (index !== this.index) return;
    // Start after a delayed "Clear", which would otherwise remove the new stage's figures.
    const untilClear = this.clearTime
      ? this.clearTime - clock.steady() + Math.ceil(1000 / this.getFrameRate())
      : 0;
    this.timer.setTimeout(
      () => {
        if (index === this.index) field.nextFight();
      },
      Math.max(0, untilClear),
    );
  }

  /** Lets the player's side run on to the next stage. */
  private rushOn(unit: FightUnit, nextStage: FieldStateConfig | undefined) {
    const target = unit._cur_pos + RUSH_SPEED * (this._playerSpeed || unit._props.MoveSpeed) * RUSH_SECONDS;
    if (!this._rush) {
      this._rush = true;
      this.updateUnit(unit._unit_id, "Move", { x: this.convertX(target), time: RUSH_SECONDS });
      for (const { uid, idx } of this.getPartnersOfCorp(CorpType.Self))
        this.updateUnit(uid, "Move", { x: this.convertX(target + PARTNER_OFFSETS[idx]), time: RUSH_SECONDS });
    }
    const getSkinId = (sid: number) => ConfigLoad.UnitData.getDataById(sid)?.SkinID;
    const boss = isBossStage(nextStage) ? nextStage?._unit_ids[0] : undefined;
    Notifier.trigger(
      FightEventType.END,
      EndReason.Win,
      nextStage,
      getSkinId(this.getViewUnitSid(unit)),
      (boss && getSkinId(boss)) || "",
    );
    if (nextStage?.Type !== TournamentType) Notifier.trigger(FightEventType.PLAYER_MOVE);
  }

  private reportCheat(kind: string) {
    this.onCheat(kind, 1);
    return false;
  }
}

export const FightRealtimePlayer = { instance: new FightRealtimePlayerClass() };
fightPlayers.live = FightRealtimePlayer.instance;
