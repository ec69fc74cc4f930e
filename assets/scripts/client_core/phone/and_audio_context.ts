import { type Playing, speaker } from "#engine/audio";

export interface AudioContextOptions {
  loop?: boolean;
  volume?: number;
}

/** One sound that plays from an address. Stopped, it keeps its place, as if it were paused. */
export class AndAudioContext {
  private readonly playing: Playing;

  constructor(url: string, { loop = false, volume = 1 }: AudioContextOptions = {}) {
    this.playing = speaker.play(url, loop, volume, () => {});
  }

  pause() {
    this.playing.pause();
  }

  stop() {
    this.pause();
  }
}
