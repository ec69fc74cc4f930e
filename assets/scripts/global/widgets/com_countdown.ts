import { Component, component } from "#engine/component";
import { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** Purpose of a countdown. The event at its end carries this number. */
export enum CountDownType {
  Dungeon = 1,
  GuildBoss = 2,
}

/** Shows a countdown on the label of its node. */
@component("com_countdown")
export class CountdownComp extends Component {
  private kind = CountDownType.Dungeon;
  private end = 0;
  private textKey = "";

  /**
   * Starts the countdown. `end` is the server time in seconds. The text has a placeholder for the remaining
   * time.
   */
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
    const secondsLeft = this.end - ServerTime.getServerTime();
    const label = this.getComponent(Label);
    if (label) label.text = `${this.textKey}(${TimeUtils.getFormatTime3(Math.max(0, secondsLeft))})`;
    if (secondsLeft > 0) return;
    // Stop first, because a listener may start the countdown again.
    this.stop();
    Notifier.trigger(GameEventType.COUNT_DOWN_OVER, this.kind);
  }
}
