import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import type { WarSchedule } from "./gvg_schedule";

const { Preview, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;
/** Seconds for which a phase announces its end. */
const LAST_CALL = 11;

/** The phase that the map is in, by the clock or by the word of the battle server. */
export class WarPhase {
  current = Preview;
  /** For developers: the fighting never ends by the clock. */
  isEndless = false;
  /** When the war on the player's map ends: from Monday on the schedule only knows the next one. */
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
    const timeOf = (type: GVGTimeNodeType) => this.schedule.convertTimeNode2ActTime(type);
    this.end ??= timeOf(GVGEnd)?.startTs ?? 0;
    const isPast = now > this.end;
    const phase = [Preview, Safe, Scuffle].find((type) => !isPast && now < (timeOf(type)?.endTs ?? 0));
    if (phase) {
      const { endTs = 0 } = timeOf(phase) ?? {};
      if (endTs - now < LAST_CALL) Notifier.trigger(GameEventType.GVG_ACT_TIME_TEN_TIP);
      this.enter(phase);
    } else if (this.isEndless) this.current = Scuffle;
    else if (isPast) this.enter(GVGEnd);
  }

  /** For whoever leaves the map. */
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
