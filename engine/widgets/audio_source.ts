import { type Playing, type Sound, speaker } from "../audio";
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
  private playing: Playing | undefined = undefined;
  private paused = false;

  /** 0 to 1. */
  get volume() {
    return this._volume;
  }

  set volume(value: number) {
    this._volume = Math.max(0, Math.min(1, value));
    if (this.playing) this.playing.volume = this._volume;
  }

  get isPlaying() {
    return this.playing !== undefined && !this.paused;
  }

  override onLoad() {
    if (this.playOnLoad) this.play();
  }

  /** Resumes the clip if it was paused, otherwise plays it from the start. */
  play() {
    if (this.playing && this.paused) {
      this.paused = false;
      this.playing.resume();
      return;
    }
    this.stop();
    if (!this.clip) return;
    const playing = speaker.play(this.clip, this.loop, this._volume, () => {
      if (this.playing === playing) this.playing = undefined;
    });
    this.playing = playing;
  }

  pause() {
    if (!this.isPlaying) return;
    this.paused = true;
    this.playing?.pause();
  }

  stop() {
    this.playing?.stop();
    this.playing = undefined;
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
