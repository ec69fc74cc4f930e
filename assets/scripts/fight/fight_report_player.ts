import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { FightCombatPlayer } from "./fight_combat_player";
import { FightClientEvent, FightEventType } from "./fight_events";
import { LINEUP_DUELS, ROUND_FIGHTS } from "./fight_kinds";
import { FightManager, type FightReport, fightPlayers } from "./fight_manager";
import { fightPace } from "./fight_pace";
import { ReplayFight } from "./replay_fight";

const { WorldBossType } = AppConst;

/** Time scale at the end of a duel, and of the last round of a fight in rounds. */
const SLOW_SCALE = 0.3;
/** Milliseconds before the end at which the slow motion begins. */
const SLOW_MS = 500;

/** Shows a replay: a fight that was computed elsewhere. */
class FightReportPlayerClass extends FightCombatPlayer {
  private replay: ReplayFight | undefined = undefined;
  /** Milliseconds on the replay's clock. */
  private now = 0;
  private slowFrom = 0;
  private endTime = 0;
  private hasEnd = false;

  setReport(report: FightReport) {
    const records = report.FightInfo ?? [];
    const [first] = records;
    const endRecord = records.find(({ _type }) => _type === EFightInfo.EFightInfo_FightEnd);
    const stageId = first?._type === EFightInfo.EFightInfo_Begin ? first._fight_state_id : 0;
    const type = ConfigLoad.FieldStateData.getDataById(stageId)?.Type ?? null;
    const isSlow = LINEUP_DUELS.includes(type) || (ROUND_FIGHTS.includes(type) && report.lastTag);
    this.replay = new ReplayFight(records);
    this.now = first?._time_stamp ?? 0;
    this.hasEnd = endRecord !== undefined;
    this.endTime = (endRecord ?? records.at(-1))?._time_stamp ?? 0;
    this.slowFrom = isSlow ? this.endTime - SLOW_MS : this.endTime;
    this.setTimeScale(1);
  }

  override play(report?: FightReport) {
    if (report) this.setReport(report);
    super.play();
    // Show the replay as running, even if the live fight was paused because the connection was lost.
    if (fightPace.isPaused) Notifier.trigger(FightClientEvent.PauseStateChange, false);
  }

  override pause() {
    super.pause();
    Notifier.trigger(FightClientEvent.PauseStateChange, true);
  }

  override resume() {
    super.resume();
    Notifier.trigger(FightClientEvent.PauseStateChange, false);
  }

  /** Resumes a paused fight first. Otherwise the figures and bars of the next one would stand still. */
  override stop() {
    if (fightPace.isPaused) this.resume();
    super.stop();
  }

  override onUpdate(seconds: number) {
    super.onUpdate(seconds);
    const { replay } = this;
    if (!replay || !this.isPlaying()) return;
    const wasBefore = this.now <= this.slowFrom;
    this.now += 1000 * seconds * this.getTimeScale();
    this.playDueEvents(replay);
    // The end of this replay may have started the next one.
    if (replay !== this.replay) return;
    if (this.now > this.endTime) this.setTimeScale(1);
    else if (wasBefore && this.now > this.slowFrom) this.setTimeScale(SLOW_SCALE);
  }

  override onAddUnit(client: number, unit: FightUnit) {
    super.onAddUnit(client, unit);
    const type = this.getCurrentType();
    if (LINEUP_DUELS.includes(type) || ROUND_FIGHTS.includes(type)) Notifier.trigger(FightEventType.ADD_ROLE);
    // Update the bar, which still shows the previous gloop's defeat.
    if (LINEUP_DUELS.includes(type) && unit.isBattleBlop() && !unit.isPartner())
      this.reportHealth(unit, { hp: unit._props.Hp, maxHp: unit._props.HpProp });
  }

  /** Removes the figure. Unlike in a live fight, defeated enemies give no coins and don't count for tasks. */
  override onUnitDie(_client: number, unit: FightUnit) {
    this.push({ m: "RoleOut", a: { id: this.uid2Eid(unit._unit_id), hp: 0 } });
    this.entries.delete(unit._unit_id);
    const type = this.getCurrentType();
    if (LINEUP_DUELS.includes(type) || ROUND_FIGHTS.includes(type) || type === WorldBossType)
      Notifier.trigger(FightEventType.ROLE_DEAD, unit._unit_sid, unit._corp_id - 1);
  }

  private playDueEvents(replay: ReplayFight) {
    const isOver = () => replay !== this.replay || !this.isPlaying();
    for (let info = replay.getCurInfo(); info && info._time_stamp < this.now; info = replay.getCurInfo()) {
      replay.playFightInfo();
      if (isOver()) return;
    }
    if (this.hasEnd || replay.getCurInfo()) return;
    // A truncated replay ends with its last event.
    this.hasEnd = true;
    FightManager.endReport();
  }
}

export const FightReportPlayer = { instance: new FightReportPlayerClass() };
fightPlayers.report = FightReportPlayer.instance;
