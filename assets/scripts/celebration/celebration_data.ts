import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/time/time_scheduler";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { CELEBRATION_ROW } from "#scripts/game_data/rules/celebration";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { type CelebrationView, regCelebrationViewConfig } from "./celebration_config";

export type CelebrationPart = TableRow<"ActivitySubConfigData">;

/**
 * A part of the celebration, with its dates, its badge and its page in the main window. Each part has one
 * instance, which is created when its module loads. `CelebrationActsData` starts it at the first login.
 */
export abstract class CelebrationData {
  abstract readonly actType: string;
  abstract readonly viewConfig: CelebrationView;
  /** Key of the system that unlocks the part; "" for none. */
  lock: string = SystemTargetType.NationalDay;
  /** Index of the part's table row that `inOpenTime` last found open. */
  timeIndex = 0;
  private isStarted = false;
  private wasUnlocked = false;
  private allParts: CelebrationPart[] | undefined = undefined;

  constructor() {
    // Wait until the fields of the subclass are initialized.
    scheduler.once(this, this.register);
  }

  private register() {
    this.viewConfig.model = this;
    regCelebrationViewConfig(this.actType, this.viewConfig);
  }

  init() {
    if (this.isStarted) return;
    this.isStarted = true;
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onSystemUnLock, this);
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onTimeHourly, this);
    this.wasUnlocked = this.isUnlock();
    this.initData();
  }

  /** Called once, when the player's record has loaded. */
  abstract initData(): void;

  onSystemUnLock() {
    const isUnlocked = this.isUnlock();
    if (isUnlocked === this.wasUnlocked) return;
    this.wasUnlocked = isUnlocked;
    this.onUnlockChange();
  }

  onUnlockChange() {}

  onTimeHourly() {}

  /** Table rows of all parts. */
  getSubConfigActs(): readonly CelebrationPart[] {
    this.allParts ??= ConfigLoad.ActivitySubConfigData.getArray().filter(
      ({ RelatedActID }) => RelatedActID === CELEBRATION_ROW,
    );
    return this.allParts;
  }

  /** Returns the table rows of a part, one for each time that it takes place. */
  getEntranceData(actType = this.actType) {
    return this.getSubConfigActs().filter((part) => part.ActType === actType);
  }

  /** Whether the part is open. Only this method moves `timeIndex` to the open table row. */
  inOpenTime() {
    const openIndex = this.getEntranceData().findIndex(({ BeginTime, RunTime }) =>
      GF.isOpenTimeByBeginRunTime(BeginTime, RunTime),
    );
    if (openIndex < 0) return false;
    this.timeIndex = openIndex;
    return true;
  }

  getCurrConfigAct(): CelebrationPart | undefined {
    return this.getEntranceData()[this.timeIndex];
  }

  getCostItem() {
    return this.getCurrConfigAct()?.itemID;
  }

  isUnlock() {
    return this.lock === "" || SystemLock.isUnlock(this.lock);
  }

  isRed() {
    return false;
  }
}
