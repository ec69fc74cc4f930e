import { type Playback, speaker } from "#engine/audio";

export interface AudioContextOptions {
  loop?: boolean;
  volume?: number;
}

/** Plays a sound from a URL. Stopping it works like pausing: the position is kept. */
export class AndAudioContext {
  private readonly playing: Playback;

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
