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
/** The screens of the features. They load behind the login, and the hall opens once all of them are there. */
export const featureChunks = new Chunks();
