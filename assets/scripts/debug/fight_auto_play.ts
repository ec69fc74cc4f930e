import { FightRecordPlayer } from "#scripts/fight/fight_player_record";

const MOVE_INTERVAL_MS = 900;

/** Plays the moves of a script in an endless loop. */
export class FightAutoPlay {
  private move = 0;
  private waiting: (() => void) | undefined = undefined;

  constructor(private readonly script: readonly (() => void)[]) {}

  get isPlaying() {
    return this.waiting !== undefined;
  }

  start() {
    if (!this.isPlaying) this.next();
  }

  stop() {
    FightRecordPlayer.instance.timer.clearTimeout(this.waiting);
    this.waiting = undefined;
  }

  private next() {
    this.waiting = FightRecordPlayer.instance.timer.setTimeout(() => {
      this.script[this.move++ % this.script.length]();
      this.next();
    }, MOVE_INTERVAL_MS);
  }
}
