import { reportError, scheduler } from "#engine/scheduler";
import { NotifierCenter } from "#scripts/client_core/events/notifier";
import { FightClientEvent } from "./fight_events";
import type { FightMessage } from "./fight_messages";

/** The view of a fight. */
export interface MessageReceiver {
  onFightMessage(message: FightMessage): void;
}

const FRAME_RATE = 60;

const STOPPED = 0;
const PLAYING = 1;
const PAUSED = 2;

type Work = () => void;

/** Clock of a fight that is shown. It can pause, and run faster or slower than the device's clock. */
class PlaybackClock {
  private now = 0;
  private waiting: { due: number; work: Work }[] = [];

  setTimeout(work: Work, milliseconds = 0) {
    this.waiting.push({ due: this.now + milliseconds, work });
    return work;
  }

  clearTimeout(work: Work | undefined) {
    this.waiting = this.waiting.filter((entry) => entry.work !== work);
  }

  clear() {
    this.waiting = [];
  }

  step(milliseconds: number) {
    this.now += milliseconds;
    if (this.waiting.length === 0) return;
    const due = this.waiting.filter((entry) => entry.due <= this.now).sort((a, b) => a.due - b.due);
    for (const entry of due) {
      // Skip callbacks that an earlier one has canceled.
      if (!this.waiting.includes(entry)) continue;
      this.waiting = this.waiting.filter((other) => other !== entry);
      try {
        entry.work();
      } catch (error) {
        reportError(error);
      }
    }
  }
}

/**
 * Base class of the objects that show a fight. They convert its events to messages for the view, on their own
 * clock.
 */
export class FightPlayerClass {
  state = STOPPED;
  readonly timer = new PlaybackClock();
  readonly notifier = new NotifierCenter("FightPlayer");
  private time = 0;
  private scale = 1;

  constructor() {
    scheduler.schedule(this, (seconds) => this.onUpdate(seconds));
  }

  /** Counts frames by elapsed time, independent of the device's frame rate. */
  get frameIndex() {
    return Math.floor(this.time * FRAME_RATE + 1e-6);
  }

  getFrameRate() {
    return FRAME_RATE;
  }

  getTimeScale() {
    return this.scale;
  }

  setTimeScale(scale: number) {
    this.scale = scale;
  }

  isPlaying() {
    return this.state === PLAYING;
  }

  play() {
    this.state = PLAYING;
  }

  pause() {
    if (this.state === PLAYING) this.state = PAUSED;
  }

  resume() {
    if (this.state === PAUSED) this.state = PLAYING;
  }

  stop() {
    this.state = STOPPED;
  }

  link(model: MessageReceiver) {
    this.notifier.listen(FightClientEvent.FightMessage, model.onFightMessage, model);
  }

  unlik(model: MessageReceiver) {
    this.notifier.ignoreScope(model);
  }

  onUpdate(seconds: number) {
    if (!this.isPlaying()) return;
    this.time += seconds * this.scale;
    this.timer.step(seconds * this.scale * 1000);
  }
}
