import { Component, component } from "#engine/component";
import { ServerTime } from "#scripts/client_core/time/server_time";

type Tick = (left: number) => void;

/** Tells every second how many are left, and ends with the first 0 or less. */
@component("common_countdown")
export class CommonCountdown extends Component {
  private end = 0;
  private callback: Tick | undefined = undefined;

  /** The end is in seconds of the server. The first call comes at once. */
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
    const left = this.end - ServerTime.getServerTime();
    // Before the call, for it may begin anew.
    if (left <= 0) this.stop();
    this.callback?.(left);
  }
}
