import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** Safety margin, in seconds, that is added to the time of the next free draw. */
const GRACE_SECONDS = 0.1;
const MIN_CHECK_SECONDS = 1;

/** Draws that cost tickets, and are free from time to time. */
export abstract class TimedDraw {
  /** Row of `GlobalConfigData` that enables the draw. */
  abstract readonly gOpenId: number;
  /** System that unlocks the draw; "" if it is never locked. */
  abstract readonly lock: string;
  private state = RedDotState.None;

  /** When the next free draw is available, in seconds of server time; 0 before the first draw. */
  abstract getNextFreeTime(): number;

  init() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.updateRedDotState, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateRedDotState, this);
  }

  isgOpen() {
    return Boolean(Number(ConfigLoad.GlobalConfigData.getOne(this.gOpenId)?.Value));
  }

  isUnLock() {
    return !this.lock || SystemLock.isUnlock(this.lock);
  }

  isOpen() {
    return this.isgOpen() && this.isUnLock();
  }

  /** Seconds until the next single draw is free. */
  getFreeWait() {
    return Math.max(0, this.getNextFreeTime() - ServerTime.getServerTime());
  }

  isRed() {
    return this.state;
  }

  updateRedDotState() {
    scheduler.unschedule(this, this.updateRedDotState);
    const waitSeconds = this.getFreeWait();
    const isOpen = this.isOpen();
    this.state = isOpen && waitSeconds <= 0 ? RedDotState.Red : RedDotState.None;
    this.notifyFreeDraw();
    if (isOpen && waitSeconds > 0)
      scheduler.once(this, this.updateRedDotState, Math.max(waitSeconds + GRACE_SECONDS, MIN_CHECK_SECONDS));
  }

  /** Reports that the free draw may have become available or unavailable. */
  protected notifyFreeDraw() {
    Notifier.trigger(GameEventType.DRAW_ROLE_FREE);
  }
}
