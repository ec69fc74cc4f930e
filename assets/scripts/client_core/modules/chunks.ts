import { scheduler } from "#engine/scheduler";

type Chunk = () => Promise<unknown>;

/** Seconds before a chunk that failed to load is requested again. */
const RETRY_DELAY_SECONDS = 1;

/** Scripts that load in the background, and callbacks that wait for all of them. */
class ScriptGroup {
  private pendingCount = 0;
  private callbacks: (() => void)[] = [];

  load(chunks: readonly Chunk[]) {
    this.pendingCount += chunks.length;
    for (const chunk of chunks) void this.fetch(chunk);
  }

  /** Whether any scripts of the group are still loading. */
  get isLoading() {
    return this.pendingCount > 0;
  }

  /** Calls back once all scripts of the group have loaded, immediately if they already have. */
  whenLoaded(callback: () => void) {
    if (this.pendingCount === 0) callback();
    else this.callbacks.push(callback);
  }

  private async fetch(chunk: Chunk) {
    try {
      await chunk();
    } catch (error) {
      console.warn("loading a script failed, retrying:", error);
      scheduler.once(chunk, () => this.fetch(chunk), RETRY_DELAY_SECONDS);
      return;
    }
    this.pendingCount--;
    if (this.pendingCount === 0) for (const callback of this.callbacks.splice(0)) callback();
  }
}

/** Scripts that the boot waits for. They load after the first scene has opened. */
export const gameScripts = new ScriptGroup();
/**
 * The hall's screens. They load in the background during the launch, and the hall opens once they have
 * loaded.
 */
export const hallScripts = new ScriptGroup();
/**
 * All other screens. The hall doesn't wait for these scripts. A screen that is requested too early opens once
 * they have loaded.
 */
export const screenScripts = new ScriptGroup();
