import { scheduler } from "#engine/scheduler";

type Chunk = () => Promise<unknown>;

/** Seconds before a chunk that did not come is asked for again. */
const PAUSE = 1;

/** Scripts that load behind a picture, which goes on once all of them are there. */
class Chunks {
  private missing = 0;
  private waiting: (() => void)[] = [];

  load(chunks: readonly Chunk[]) {
    this.missing += chunks.length;
    for (const chunk of chunks) void this.fetch(chunk);
  }

  /** Some are still on their way. */
  get areMissing() {
    return this.missing > 0;
  }

  /** Calls back when nothing is missing any more, which may be now. */
  whenLoaded(callback: () => void) {
    if (this.missing === 0) callback();
    else this.waiting.push(callback);
  }

  private async fetch(chunk: Chunk) {
    try {
      await chunk();
    } catch (error) {
      console.warn("a script has not loaded yet:", error);
      scheduler.once(chunk, () => this.fetch(chunk), PAUSE);
      return;
    }
    this.missing--;
    if (this.missing === 0) for (const callback of this.waiting.splice(0)) callback();
  }
}

/** All that starts with the framework. The first scene is there before it. */
export const gameChunk = new Chunks();
/** What the hall shows. It loads behind the login, and the hall opens once it is there. */
export const hallChunk = new Chunks();
/** All other screens. The hall doesn't wait for them: one that is asked for earlier opens as soon as they are there. */
export const screensChunk = new Chunks();
