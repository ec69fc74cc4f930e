import { clock } from "./clock";
import { traffic } from "./traffic";

/** A sound that is loaded, or can be. */
export interface Sound {
  readonly path: string;
  readonly address: string;
  bytes(): Promise<ArrayBuffer>;
}

export interface Playing {
  volume: number;
  pause(): void;
  resume(): void;
  stop(): void;
}

/** Where sounds come out. Clips are given by path or as what was loaded there. */
export interface Speaker {
  /** Plays a clip that can be paused and stopped: music. */
  play(clip: Sound | string, loop: boolean, volume: number, onEnd: () => void): Playing;
  /** Plays a short clip once and forgets it. Many may sound together; one that still sounds begins anew. */
  playOnce(clip: Sound | string, volume: number): void;
}

const silence: Speaker = {
  play: (_clip, _loop, volume) => ({ volume, pause() {}, resume() {}, stop() {} }),
  playOnce() {},
};

export let speaker = silence;

export function setSpeaker(value: Speaker = silence) {
  speaker = value;
}

/** Milliseconds after which a short clip has nothing to do any more with what it was to be heard for. */
const TOO_LATE = 1000;
/** Seconds in which a clip that begins anew lets go of its last piece. Cut off at once, that would click. */
const FADE = 0.01;

/** The browser's speaker. Browsers keep silent until the player's first touch: with it the music starts. */
export class WebSpeaker implements Speaker {
  private readonly context = new AudioContext();
  private readonly buffers = new Map<string, Promise<AudioBuffer>>();
  /** How loud the last piece of each short clip is. Over itself, a clip would only be louder. */
  private readonly pieces = new Map<AudioBuffer, AudioParam>();
  /** What begins with the player's next touch. */
  private readonly waiting = new Set<() => void>();
  /** Elements without a piece. Phones let one that has played start again, but a new one only with a touch. */
  private readonly free: HTMLAudioElement[] = [];

  constructor(private readonly load: (path: string) => Promise<Sound>) {
    // Even silence keeps a device busy. Where it is refused to wake at once, the next touch asks again.
    window.addEventListener("visibilitychange", () => {
      const turned = document.hidden ? this.context.suspend() : this.context.resume();
      turned.catch(() => {});
    });
    const wake = () => {
      // A phone that was called, or asleep, may have silenced the page again: every touch asks anew.
      if (this.context.state !== "running") void this.context.resume();
      for (const start of this.waiting) start();
    };
    for (const event of ["pointerup", "touchend", "keydown"])
      window.addEventListener(event, wake, { capture: true, passive: true });
  }

  play(clip: Sound | string, loop: boolean, volume: number, onEnd: () => void): Playing {
    let wish: "play" | "pause" | "stop" = "play";
    let element: HTMLAudioElement | undefined;
    const start = () => {
      if (wish !== "play") return;
      element?.play().then(
        () => this.waiting.delete(start),
        (error: DOMException) => {
          if (error.name === "NotAllowedError" && wish === "play") this.waiting.add(start);
        },
      );
    };
    const rest = (next: "pause" | "stop") => {
      wish = next;
      this.waiting.delete(start);
      element?.pause();
    };
    const stop = () => {
      rest("stop");
      if (!element) return;
      URL.revokeObjectURL(element.src);
      this.free.push(element);
      element = undefined;
    };
    const end = () => {
      stop();
      onEnd();
    };
    this.fetchMusic(clip).then(
      (music) => {
        if (wish === "stop") return;
        const src = URL.createObjectURL(music);
        element = Object.assign(this.free.pop() ?? new Audio(), { src, loop, volume, onended: end });
        start();
      },
      (error) => {
        console.error(error);
        end();
      },
    );
    return {
      get volume() {
        return volume;
      },
      set volume(value) {
        volume = value;
        if (element) element.volume = value;
      },
      pause: () => rest("pause"),
      resume() {
        wish = "play";
        start();
      },
      stop,
    };
  }

  playOnce(clip: Sound | string, volume: number) {
    // Before the first touch it would be kept and sound much too late.
    if (this.context.state !== "running") return;
    const asked = clock.steady();
    this.buffer(clip).then((buffer) => {
      // What waited for a line that was cut would sound all at once.
      if (clock.steady() - asked > TOO_LATE) return;
      const source = this.context.createBufferSource();
      const gain = this.context.createGain();
      source.buffer = buffer;
      gain.gain.value = volume;
      source.connect(gain).connect(this.context.destination);
      this.pieces.get(buffer)?.setTargetAtTime(0, this.context.currentTime, FADE);
      this.pieces.set(buffer, gain.gain);
      source.start();
    }, console.error);
  }

  /** The longest files of all. Elements would fetch them past whoever waits, and in some browsers a second time. */
  private async fetchMusic(clip: Sound | string) {
    const sound = await this.find(clip);
    await traffic.store(sound.address);
    return new Blob([await sound.bytes()], { type: "audio/mpeg" });
  }

  private async find(clip: Sound | string) {
    return typeof clip === "string" ? this.load(clip) : clip;
  }

  private buffer(clip: Sound | string) {
    const path = typeof clip === "string" ? clip : clip.path;
    let buffer = this.buffers.get(path);
    if (!buffer) {
      buffer = this.find(clip)
        .then((sound) => sound.bytes())
        .then((bytes) => this.context.decodeAudioData(bytes));
      // A later call may have more luck.
      buffer.catch(() => this.buffers.delete(path));
      this.buffers.set(path, buffer);
    }
    return buffer;
  }
}
