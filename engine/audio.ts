import { clock } from "./clock";
import { downloadQueue } from "./download_queue";

/** A sound file, which may still have to load. */
export interface Sound {
  readonly path: string;
  readonly address: string;
  loadBytes(): Promise<ArrayBuffer>;
}

export interface Playback {
  volume: number;
  pause(): void;
  resume(): void;
  stop(): void;
}

/** Sound output. Clips are given by path or as a `Sound`. */
export interface Speaker {
  /** Plays music: a clip that can be paused and stopped. */
  play(clip: Sound | string, loop: boolean, volume: number, onEnd: () => void): Playback;
  /** Plays a short clip once. Different clips may overlap; a clip that is still playing restarts. */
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

/** Milliseconds after which a short clip no longer fits its event, and is dropped. */
const MAX_DELAY_MS = 1000;
/**
 * Time constant, in seconds, of the fade-out when a clip restarts while it is still playing. Cutting it off
 * would cause an audible click.
 */
const FADE_SECONDS = 0.01;

/** Plays sounds in the browser. Browsers stay silent until the first touch, so music starts with it. */
export class WebSpeaker implements Speaker {
  private readonly context = new AudioContext();
  private readonly buffersByPath = new Map<string, Promise<AudioBuffer>>();
  /**
   * Gain of each short clip's last playback. When the clip restarts, that playback fades out, so that the two
   * don't add up.
   */
  private readonly gainsByBuffer = new Map<AudioBuffer, AudioParam>();
  /** Called on the player's next touch, to start music that the browser has blocked. */
  private readonly onNextTouch = new Set<() => void>();
  /** Unused audio elements. On phones, only those that have played before can start without a touch. */
  private readonly unusedElements: HTMLAudioElement[] = [];

  constructor(private readonly load: (path: string) => Promise<Sound>) {
    // Suspend the audio of a hidden page, because even silence keeps the device busy. If the browser refuses
    // to resume now, the next touch tries again.
    window.addEventListener("visibilitychange", () => {
      const stateChange = document.hidden ? this.context.suspend() : this.context.resume();
      stateChange.catch(() => {});
    });
    const wake = () => {
      // Try to resume the audio with every touch, because a call or sleep may have suspended it again.
      if (this.context.state !== "running") void this.context.resume();
      for (const start of this.onNextTouch) start();
    };
    for (const event of ["pointerup", "touchend", "keydown"])
      window.addEventListener(event, wake, { capture: true, passive: true });
  }

  play(clip: Sound | string, loop: boolean, volume: number, onEnd: () => void): Playback {
    let wantedState: "play" | "pause" | "stop" = "play";
    let element: HTMLAudioElement | undefined;
    const start = () => {
      if (wantedState !== "play") return;
      element?.play().then(
        () => this.onNextTouch.delete(start),
        (error: DOMException) => {
          if (error.name === "NotAllowedError" && wantedState === "play") this.onNextTouch.add(start);
        },
      );
    };
    const halt = (next: "pause" | "stop") => {
      wantedState = next;
      this.onNextTouch.delete(start);
      element?.pause();
    };
    const stop = () => {
      halt("stop");
      if (!element) return;
      URL.revokeObjectURL(element.src);
      this.unusedElements.push(element);
      element = undefined;
    };
    const end = () => {
      stop();
      onEnd();
    };
    this.fetchMusic(clip).then(
      (music) => {
        if (wantedState === "stop") return;
        const src = URL.createObjectURL(music);
        element = Object.assign(this.unusedElements.pop() ?? new Audio(), {
          src,
          loop,
          volume,
          onended: end,
        });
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
      pause: () => halt("pause"),
      resume() {
        wantedState = "play";
        start();
      },
      stop,
    };
  }

  playOnce(clip: Sound | string, volume: number) {
    // Skip the clip: before the first touch, the browser would hold it back and play it much too late.
    if (this.context.state !== "running") return;
    const requestedAt = clock.steady();
    this.loadBuffer(clip).then((buffer) => {
      // Drop late clips. After a lost connection, they would otherwise all play at the same time.
      if (clock.steady() - requestedAt > MAX_DELAY_MS) return;
      const source = this.context.createBufferSource();
      const gain = this.context.createGain();
      source.buffer = buffer;
      gain.gain.value = volume;
      source.connect(gain).connect(this.context.destination);
      this.gainsByBuffer.get(buffer)?.setTargetAtTime(0, this.context.currentTime, FADE_SECONDS);
      this.gainsByBuffer.set(buffer, gain.gain);
      source.start();
    }, console.error);
  }

  /**
   * Downloads music through `downloadQueue`. An audio element would compete with files that the player waits
   * for. In some browsers it would also download each file twice, and music files are the largest of all.
   */
  private async fetchMusic(clip: Sound | string) {
    const sound = await this.getSound(clip);
    await downloadQueue.prefetch(sound.address);
    return new Blob([await sound.loadBytes()], { type: "audio/mpeg" });
  }

  private async getSound(clip: Sound | string) {
    return typeof clip === "string" ? this.load(clip) : clip;
  }

  private loadBuffer(clip: Sound | string) {
    const path = typeof clip === "string" ? clip : clip.path;
    let buffer = this.buffersByPath.get(path);
    if (!buffer) {
      buffer = this.getSound(clip)
        .then((sound) => sound.loadBytes())
        .then((bytes) => this.context.decodeAudioData(bytes));
      // Forget a clip that failed to load, so that a later call tries again.
      buffer.catch(() => this.buffersByPath.delete(path));
      this.buffersByPath.set(path, buffer);
    }
    return buffer;
  }
}
