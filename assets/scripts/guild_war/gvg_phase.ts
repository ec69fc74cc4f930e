import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import type { WarSchedule } from "./gvg_schedule";

const { Preview, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;
/** The countdown runs while fewer than this many seconds of a phase are left, so it begins with 10. */
const COUNTDOWN_SECONDS = 11;

/** Current phase of the war, according to the clock or a message of the battle server. */
export class WarPhase {
  current = Preview;
  /** Whether the fighting goes on although its time is over. For developers. */
  isEndless = false;
  /**
   * End of the current war, in seconds. Stored here, because the schedule switches to the next war on Monday.
   */
  private end?: number;

  constructor(private readonly schedule: WarSchedule) {}

  init() {
    messageManager.listen(ClientProtocols.GVGSettlement, this.onSettlement, this);
  }

  get isOver() {
    return this.current === GVGEnd;
  }

  update() {
    const now = ServerTime.getServerTime();
    const getPhaseTimes = (type: GVGTimeNodeType) => this.schedule.convertTimeNode2ActTime(type);
    this.end ??= getPhaseTimes(GVGEnd)?.startTs ?? 0;
    const isPast = now > this.end;
    const phase = [Preview, Safe, Scuffle].find((type) => !isPast && now < (getPhaseTimes(type)?.endTs ?? 0));
    if (phase) {
      const { endTs = 0 } = getPhaseTimes(phase) ?? {};
      if (endTs - now < COUNTDOWN_SECONDS) Notifier.trigger(GameEventType.GVG_ACT_TIME_TEN_TIP);
      this.enter(phase);
    } else if (this.isEndless) this.current = Scuffle;
    else if (isPast) this.enter(GVGEnd);
  }

  /** Called when the player enters or leaves the map. */
  reset() {
    this.current = Preview;
    this.end = undefined;
  }

  private enter(phase: GVGTimeNodeType) {
    if (this.current === phase) return;
    this.current = phase;
    Notifier.trigger(GameEventType.GVG_ACT_TIME_UPDATE);
  }

  private onSettlement() {
    this.current = GVGEnd;
    Notifier.trigger(GameEventType.GVG_ACT_TIME_UPDATE);
  }
}
