import { type Playing, type Sound, speaker } from "../audio";
import { Component, component } from "../component";

/** Plays a clip. It sounds on while its node is hidden, and ends with it. */
@component("AudioSource")
export class AudioSource extends Component {
  static override readonly values = ["clip", "loop", "volume", "playOnLoad"];

  /** A path, or what was loaded there. */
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

  /** Goes on where it was paused, else plays the clip from its start. */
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

  /** Plays another clip over this one, once. */
  playOneShot(clip: string | Sound, volume = 1) {
    speaker.playOnce(clip, volume * this._volume);
  }

  override destroy() {
    this.stop();
    super.destroy();
  }
}
