import type { Color } from "../color";
import { component } from "../component";
import type { Figure } from "../figures/figure";
import { getMotion } from "../figures/motions";
import { PlayingAnimation } from "../figures/playing_animation";
import { pendingLoads } from "../pending_loads";
import { pictureSource } from "../picture_source";
import { reportError } from "../scheduler";
import { Visual } from "../visual";

export interface PlayOptions {
  loop?: boolean;
  /**
   * Index of the track. The first one moves the whole figure, later ones override the parts that they move.
   */
  track?: number;
}

let skeletonCount = 0;

/**
 * A figure that plays animations. Time passes for it without a renderer and while it is still loading, so
 * that code which waits for the end of an animation is notified in these cases, too.
 */
@component("Skeleton")
export class Skeleton extends Visual {
  static override readonly values = ["path", "skin", "speed", "paused", "mix", "color", "gray", "animation"];

  /**
   * Returns the seconds between two steps of all animations; 0 stops them. Set by the game, because redrawing
   * figures in every frame is expensive.
   */
  static getStepSeconds: (() => number) | undefined = undefined;

  readonly kind = "skeleton";
  /** Name of the figure's only skin, for code that reads it. */
  skin = "default";
  /** Factor for the playback speed. */
  speed = 1;
  paused = false;
  /** False freezes the figure. */
  _updateLogic$: boolean | undefined = undefined;
  /** Duration of the blend from one animation to the next, in seconds. */
  mix = 0.08;
  /** Whether a hit may make the figure all white for a moment. */
  flashes = true;
  /** Called at the end of an animation, or after each cycle of a loop, until another animation replaces it. */
  onComplete: ((playing: PlayingAnimation) => void) | undefined = undefined;
  /** Called with the events of an animation. */
  onEvent: ((name: string, playing: PlayingAnimation) => void) | undefined = undefined;
  /**
   * @internal Age of the figure in seconds. Each figure starts at another age, so that they don't blink in
   * sync.
   */
  clock = (++skeletonCount * 0.77) % 3;
  /** @internal */
  readonly tracks: (PlayingAnimation | undefined)[] = [];

  /** Seconds since the last step of the animations. */
  private secondsSinceStep = 0;
  private readonly queues: PlayingAnimation[][] = [];
  private _path = "";
  private _data: Figure | undefined = undefined;
  private _color: Color = "#ffffff";
  private _gray = false;

  /** Path of the figure, such as "animation/gloop/dollop". "" removes it. */
  get path() {
    return this._path;
  }

  set path(path: string) {
    if (path === this._path) return;
    this._path = path;
    // Show a figure in memory immediately, to avoid flicker: a fight begins with the gloops of the last one.
    const loadedFigure = path ? pictureSource.findLoadedFigure(path) : undefined;
    this.setFigure(loadedFigure);
    if (path && !loadedFigure) void this.load(path);
  }

  /** The figure, once it has loaded. */
  get data(): Figure | undefined {
    return this._data;
  }

  set data(figure: Figure | undefined) {
    this._path = figure?.path ?? "";
    this.setFigure(figure);
  }

  /** Tint, including its alpha. */
  get color() {
    return this._color;
  }

  set color(value: Color) {
    this._color = value;
    this.redraw();
  }

  get gray() {
    return this._gray;
  }

  set gray(value: boolean) {
    this._gray = value;
    this.redraw();
  }

  /** Names of the animations that the figure's file lists. */
  get animations(): readonly string[] {
    return this._data?.animations ?? [];
  }

  /** Name of the animation on the first track. Setting it plays the animation in a loop. */
  get animation() {
    return this.tracks[0]?.name ?? "";
  }

  set animation(name: string) {
    if (name) this.play(name, { loop: true });
    else this.stop();
  }

  get current(): PlayingAnimation | undefined {
    return this.tracks[0];
  }

  /** Plays an animation now. Replaces what its track was playing, and everything queued there. */
  play(name: string, { loop = false, track = 0 }: PlayOptions = {}): PlayingAnimation {
    const playing = this.createPlaying(name, loop);
    this.queues[track] = [];
    this.beginPlaying(playing, track);
    return playing;
  }

  /** Plays an animation after the previous one has ended. A loop ends with its current cycle. */
  queue(
    name: string,
    { loop = false, track = 0, delay = 0 }: PlayOptions & { delay?: number } = {},
  ): PlayingAnimation {
    const current = this.tracks[track];
    if (!current) return this.play(name, { loop, track });
    const next = this.createPlaying(name, loop);
    next.delaySeconds = delay;
    this.queues[track] ??= [];
    if (this.queues[track].length === 0) current.endsAt = getCycleEnd(current);
    this.queues[track].push(next);
    return next;
  }

  /** Clears one track, or all. */
  stop(track?: number) {
    if (track === undefined) {
      this.tracks.length = 0;
      this.queues.length = 0;
    } else {
      this.tracks[track] = undefined;
      this.queues[track] = [];
    }
    this.redraw();
  }

  /** Returns the seconds between two steps of the animations. If undefined, each frame is a step. */
  updateFrameRate$() {
    return Skeleton.getStepSeconds?.();
  }

  updateLogic$() {
    return this._updateLogic$ !== false;
  }

  override update(seconds: number) {
    const interval = this.updateFrameRate$() ?? seconds;
    if (!this.updateLogic$() || this.paused || interval <= 0) return;
    if (seconds >= interval) {
      this.advance(seconds * this.speed);
      return;
    }
    this.secondsSinceStep += seconds;
    if (this.secondsSinceStep < interval) return;
    this.secondsSinceStep -= interval;
    this.advance(interval * this.speed);
  }

  /** Advances the animations by this time. */
  advance(seconds: number) {
    if (!this.isMoving) return;
    try {
      this.clock += seconds;
      for (let track = 0; track < this.tracks.length; track++) {
        const playing = this.tracks[track];
        if (playing) this.advanceTrack(playing, track, seconds);
      }
      this.redraw();
    } catch (error) {
      // Add the path, because the message alone doesn't say which figure failed.
      if (error instanceof Error && !error.message.includes("【"))
        error.message = `【${this.path}】 ${error.message}`;
      throw error;
    }
  }

  /** Whether anything is still playing. At the end of its last animation, a figure stands still. */
  private get isMoving() {
    return (
      this.tracks.some((playing) => playing && !playing.isDone) ||
      this.queues.some((queue) => queue.length > 0)
    );
  }

  private advanceTrack(playing: PlayingAnimation, track: number, seconds: number) {
    const { motion, loop } = playing;
    const before = playing.time;
    const after = before + seconds;
    playing.time = after;
    const lastRound = loop ? Math.floor(after / motion.seconds + 1e-9) : 0;
    const firstRound = loop ? Math.floor(before / motion.seconds + 1e-9) : 0;
    for (let round = firstRound; round <= lastRound; round++) {
      const start = round * motion.seconds;
      for (const [moment, name] of motion.events ?? [])
        if (start + moment > before + 1e-9 && start + moment <= after + 1e-9) this.notify(playing, name);
      const end = start + motion.seconds;
      if (end > before + 1e-9 && end <= after + 1e-9) this.notify(playing);
      // Stop if a listener has played another animation.
      if (this.tracks[track] !== playing) return;
    }
    this.playNext(playing, track, after);
  }

  private playNext(playing: PlayingAnimation, track: number, time: number) {
    const next = this.queues[track]?.[0];
    if (!next) return;
    const secondsLate = time - playing.endsAt - next.delaySeconds;
    if (secondsLate < -1e-9) return;
    this.queues[track].shift();
    this.beginPlaying(next, track);
    if (secondsLate > 0) this.advanceTrack(next, track, secondsLate);
  }

  private notify(playing: PlayingAnimation, event?: string) {
    try {
      if (event === undefined) {
        playing.onComplete?.();
        this.onComplete?.(playing);
      } else {
        playing.onEvent?.(event);
        this.onEvent?.(event, playing);
      }
    } catch (error) {
      reportError(error);
    }
  }

  private createPlaying(name: string, loop: boolean) {
    return new PlayingAnimation(name, getMotion(name, this._data?.parts), loop);
  }

  private beginPlaying(playing: PlayingAnimation, track: number) {
    const before = this.tracks[track];
    if (before) {
      before.previous = undefined;
      playing.previous = before;
      playing.blendSeconds = this.mix;
    }
    if (this.queues[track]?.length) playing.endsAt = playing.motion.seconds;
    this.tracks[track] = playing;
    this.redraw();
  }

  private setFigure(figure: Figure | undefined) {
    this._data = figure;
    if (!figure && !this._path) this.stop();
    // Update the motions, because they can depend on the figure.
    if (figure)
      for (const playing of [this.tracks, ...this.queues].flat())
        if (playing) playing.motion = getMotion(playing.name, figure.parts);
    this.redraw();
  }

  private async load(path: string) {
    const pendingLoad = {};
    pendingLoads.add(pendingLoad, this.node);
    try {
      const figure = await pictureSource.loadFigure(path);
      if (this.isValid && this._path === path) this.setFigure(figure);
    } catch (error) {
      console.error(`figure "${path}": ${error}`);
    } finally {
      pendingLoads.remove(pendingLoad);
    }
  }
}

function getCycleEnd({ loop, time, motion: { seconds } }: PlayingAnimation) {
  return loop ? (Math.floor(time / seconds) + 1) * seconds : Math.max(seconds, time);
}
