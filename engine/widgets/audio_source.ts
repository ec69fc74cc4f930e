import { type Playback, type Sound, speaker } from "../audio";
import { Component, component } from "../component";

/** Plays a clip. The sound continues while its node is hidden, and ends when the node is destroyed. */
@component("AudioSource")
export class AudioSource extends Component {
  static override readonly values = ["clip", "loop", "volume", "playOnLoad"];

  /** A path, or a loaded `Sound`. */
  clip: string | Sound | undefined = undefined;
  loop = false;
  playOnLoad = false;
  private _volume = 1;
  private playback: Playback | undefined = undefined;
  private paused = false;

  /** 0 to 1. */
  get volume() {
    return this._volume;
  }

  set volume(value: number) {
    this._volume = Math.max(0, Math.min(1, value));
    if (this.playback) this.playback.volume = this._volume;
  }

  get isPlaying() {
    return this.playback !== undefined && !this.paused;
  }

  override onLoad() {
    if (this.playOnLoad) this.play();
  }

  /** Resumes the clip if it was paused, otherwise plays it from the start. */
  play() {
    if (this.playback && this.paused) {
      this.paused = false;
      this.playback.resume();
      return;
    }
    this.stop();
    if (!this.clip) return;
    const playing = speaker.play(this.clip, this.loop, this._volume, () => {
      if (this.playback === playing) this.playback = undefined;
    });
    this.playback = playing;
  }

  pause() {
    if (!this.isPlaying) return;
    this.paused = true;
    this.playback?.pause();
  }

  stop() {
    this.playback?.stop();
    this.playback = undefined;
    this.paused = false;
  }

  /** Plays another clip once, in addition to this one. */
  playOneShot(clip: string | Sound, volume = 1) {
    speaker.playOnce(clip, volume * this._volume);
  }

  override destroy() {
    this.stop();
    super.destroy();
  }
}
