import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/facts/game_event";

/** Seconds behind the free draw's time, so that it surely is there, and the shortest wait. */
const GRACE = 0.1;
const SHORTEST = 1;

/** Draws for tickets, and for nothing from time to time. */
export abstract class TimedDraw {
  /** Row of the switch in `GlobalConfigData`. */
  abstract readonly gOpenId: number;
  abstract readonly lock: string;
  private state = RedDotState.None;

  /** Seconds of the server, 0 before the first draw. */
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
    const wait = this.getFreeWait();
    const isOpen = this.isOpen();
    this.state = isOpen && wait <= 0 ? RedDotState.Red : RedDotState.None;
    this.tellFree();
    if (isOpen && wait > 0) scheduler.once(this, this.updateRedDotState, Math.max(wait + GRACE, SHORTEST));
  }

  /** The free draw may be there now, or gone. */
  protected tellFree() {
    Notifier.trigger(GameEventType.DRAW_ROLE_FREE);
  }
}
