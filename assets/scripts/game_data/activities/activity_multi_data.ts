import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/time/time_scheduler";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ConfigLoad } from "../config_load";
import { ActTimeData } from "./act_time_data";
import type { ActivityRow } from "./act_time_rules";
import { ActivityBase } from "./activity_base";

/** An activity with several rows in the activity table, which open and close separately. */
export abstract class ActivityMultiData extends ActivityBase {
  /** Whether each row's activity was open at the last check, by row ID. */
  openMap = new Map<number, boolean>();

  init() {
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onSystemUnLock, this);
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onTimeHourLy, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onGamePlayerInit, this);
  }

  onGamePlayerInit() {
    this.initData();
  }

  initData() {
    this.initActTime();
    this.initState();
  }

  initActTime() {
    for (const { ID } of this.getActAllCfgByType()) this.creatActTimeById(ID);
  }

  creatActTimeById(id: number) {
    const row = this.getActCfgById(id);
    if (row) ActTimeData.createWithActConfig(row, true);
  }

  initState() {
    this.openMap = new Map(this.getActAllCfgByType().map(({ ID }) => [ID, this.isOpenById(ID)]));
  }

  getActTimeData(id: number): ActTimeData | undefined {
    const row = this.getActCfgById(id);
    return row && ActTimeData.getActTimeData(ActTimeData.getTimeKeyByCfg(row));
  }

  getActCfgById(id: number) {
    return ConfigLoad.ActivityConfigData.getOne(id);
  }

  getActAllCfgByType(type = this.activityType): readonly ActivityRow[] {
    return ConfigLoad.ActivityConfigData.getCfgsByType(type) ?? [];
  }

  isTimeOpen(id: number) {
    return this.getActTimeData(id)?.isTimeOpen() ?? false;
  }

  isActiviting(id: number) {
    return this.getActTimeData(id)?.isActiviting() ?? true;
  }

  isOpenById(id: number) {
    return this.isgOpen() && this.isUnLock() && this.isTimeOpen(id);
  }

  canShowEntrance(id: number) {
    return this.isOpenById(id);
  }

  isRedById(_id: number) {
    return false;
  }

  checkActState() {
    for (const [id, wasOpen] of this.openMap) {
      const isOpen = this.isOpenById(id);
      if (isOpen === wasOpen) continue;
      this.openMap.set(id, isOpen);
      this.onActOpenStateChange();
      Notifier.trigger(GameEventType.ACTIVITY_OPEN_STATE_UPDATE, this.activityType, id);
    }
  }
}
