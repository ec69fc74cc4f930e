import type { FightUnit } from "#scripts/battle/facts/battle_types";
import { EFightInfo } from "#scripts/battle/facts/fight_enum";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { FightCombatPlayer } from "./fight_combat_player";
import { FightClientEvent, FightEventType } from "./fight_events";
import { JOURNEYS, LINEUP_DUELS } from "./fight_kinds";
import { FightManager, type FightReport, fightPlayers } from "./fight_manager";
import { fightPace } from "./fight_pace";
import { ReplayFight } from "./replay_fight";

const { WorldBossType } = AppConst;

/** The last blow of a duel is shown slowly. */
const SLOW = 0.3;
const SLOW_FOR = 500;

interface Report extends FightReport {
  /** The last round of several. */
  lastTag?: boolean;
}

/** Shows a fight that was computed elsewhere. */
class FightReportPlayerClass extends FightCombatPlayer {
  private replay: ReplayFight | undefined = undefined;
  /** Milliseconds on the report's clock. */
  private now = 0;
  private slowFrom = 0;
  private end = 0;
  private hasEnd = false;

  setReport(report: Report) {
    const records = report.FightInfo ?? [];
    const [first] = records;
    const last = records.find(({ _type }) => _type === EFightInfo.EFightInfo_FightEnd);
    const stageId = first?._type === EFightInfo.EFightInfo_Begin ? first._fight_state_id : 0;
    const type = ConfigLoad.FieldStateData.getDataById(stageId)?.Type ?? null;
    const isSlow = LINEUP_DUELS.includes(type) || (JOURNEYS.includes(type) && report.lastTag);
    this.replay = new ReplayFight(records);
    this.now = first?._time_stamp ?? 0;
    this.hasEnd = last !== undefined;
    this.end = (last ?? records.at(-1))?._time_stamp ?? 0;
    this.slowFrom = isSlow ? this.end - SLOW_FOR : this.end;
    this.setTimeScale(1);
  }

  override play(report?: Report) {
    if (report) this.setReport(report);
    super.play();
    // The live fight may have rested for want of a connection.
    if (fightPace.paused) Notifier.trigger(FightClientEvent.PauseStateChange, false);
  }

  override pause() {
    super.pause();
    Notifier.trigger(FightClientEvent.PauseStateChange, true);
  }

  override resume() {
    super.resume();
    Notifier.trigger(FightClientEvent.PauseStateChange, false);
  }

  /** Whoever leaves a fight that rests must not leave the next one without its bars. */
  override stop() {
    if (fightPace.paused) this.resume();
    super.stop();
  }

  override onUpdate(seconds: number) {
    super.onUpdate(seconds);
    const { replay } = this;
    if (!replay || !this.isPlaying()) return;
    const wasBefore = this.now <= this.slowFrom;
    this.now += 1000 * seconds * this.getTimeScale();
    this.playDue(replay);
    // The end of one report may have brought the next.
    if (replay !== this.replay) return;
    if (this.now > this.end) this.setTimeScale(1);
    else if (wasBefore && this.now > this.slowFrom) this.setTimeScale(SLOW);
  }

  override onAddUnit(client: number, unit: FightUnit) {
    super.onAddUnit(client, unit);
    const type = this.getCurrentType();
    if (LINEUP_DUELS.includes(type) || JOURNEYS.includes(type)) Notifier.trigger(FightEventType.ADD_ROLE);
    // Until now the bar shows how the one before him fell.
    if (LINEUP_DUELS.includes(type) && unit.isBattleBlop() && !unit.isPartner())
      this.tellHealth(unit, { hp: unit._props.Hp, maxHp: unit._props.HpProp });
  }

  /** Nobody wins coins here, and no task counts the fallen. */
  override onUnitDie(_client: number, unit: FightUnit) {
    this.push({ m: "RoleOut", a: { id: this.uid2Eid(unit._unit_id), hp: 0 } });
    this.entries.delete(unit._unit_id);
    const type = this.getCurrentType();
    if (LINEUP_DUELS.includes(type) || JOURNEYS.includes(type) || type === WorldBossType)
      Notifier.trigger(FightEventType.ROLE_DEAD, unit._unit_sid, unit._corp_id - 1);
  }

  private playDue(replay: ReplayFight) {
    const isOver = () => replay !== this.replay || !this.isPlaying();
    for (let info = replay.getCurInfo(); info && info._time_stamp < this.now; info = replay.getCurInfo()) {
      replay.playFightInfo();
      if (isOver()) return;
    }
    if (this.hasEnd || replay.getCurInfo()) return;
    // A report that was cut off ends with what it has.
    this.hasEnd = true;
    FightManager.endReport();
  }
}

export const FightReportPlayer = { instance: new FightReportPlayerClass() };
fightPlayers.report = FightReportPlayer.instance;
