import { Component, component } from "#engine/component";
import { ServerTime } from "#scripts/client_core/time/server_time";

type Tick = (secondsLeft: number) => void;

/** Calls back every second with the number of seconds left. The last number is 0 or negative. */
@component("common_countdown")
export class CommonCountdown extends Component {
  private end = 0;
  private callback: Tick | undefined = undefined;

  /** Starts the countdown. `end` is the server time in seconds. The first call happens immediately. */
  init(end: number, callback: Tick) {
    this.end = end;
    this.callback = callback;
    this.schedule(this.tick, 1);
    this.tick();
  }

  stop() {
    this.unschedule(this.tick);
  }

  private tick() {
    const secondsLeft = this.end - ServerTime.getServerTime();
    // Stop first, because the callback may start the countdown again.
    if (secondsLeft <= 0) this.stop();
    this.callback?.(secondsLeft);
  }
}
