import { Component, component } from "#engine/component";
import { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameEventType } from "#scripts/global/facts/game_event";

/** What a count-down is for; its end is told with this number. */
export enum CountDownType {
  Dungeon = 1,
  GuildBoss = 2,
}

/** Counts down on the label of its node. */
@component("com_countdown")
export class CountdownComp extends Component {
  private kind = CountDownType.Dungeon;
  private end = 0;
  private textKey = "";

  /** The end is in seconds of the server; the text has a place for the time that is left. */
  init(kind: CountDownType, end: number, textKey: string) {
    this.kind = kind;
    this.end = end;
    this.textKey = textKey;
    this.schedule(this.tick, 1);
    this.tick();
  }

  stop() {
    this.unschedule(this.tick);
  }

  private tick() {
    const left = this.end - ServerTime.getServerTime();
    const label = this.getComponent(Label);
    if (label) label.text = `${this.textKey}(${TimeUtils.getFormatTime3(Math.max(0, left))})`;
    if (left > 0) return;
    // Who hears of the end may begin anew.
    this.stop();
    Notifier.trigger(GameEventType.COUNT_DOWN_OVER, this.kind);
  }
}
