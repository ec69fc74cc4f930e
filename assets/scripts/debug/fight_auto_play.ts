import { FightRecordPlayer } from "#scripts/fight/fight_player_record";

const MOVE_INTERVAL_MS = 900;

/** Plays the moves of a script in an endless loop. */
export class FightAutoPlay {
  private moveCount = 0;
  private timer: (() => void) | undefined = undefined;

  constructor(private readonly script: readonly (() => void)[]) {}

  get isPlaying() {
    return this.timer !== undefined;
  }

  start() {
    if (!this.isPlaying) this.scheduleNextMove();
  }

  stop() {
    FightRecordPlayer.instance.timer.clearTimeout(this.timer);
    this.timer = undefined;
  }

  private scheduleNextMove() {
    this.timer = FightRecordPlayer.instance.timer.setTimeout(() => {
      this.script[this.moveCount++ % this.script.length]();
      this.scheduleNextMove();
    }, MOVE_INTERVAL_MS);
  }
}
