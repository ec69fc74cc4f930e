import { arrivals } from "../arrivals";
import type { Color } from "../color";
import { component } from "../component";
import type { Figure } from "../figures/figure";
import { motionOf } from "../figures/motions";
import { Playing } from "../figures/playing";
import { pictureSource } from "../picture_source";
import { reportError } from "../scheduler";
import { Visual } from "../visual";

/** How an animation is played. */
export interface PlayOptions {
  loop?: boolean;
  /** The first track moves the whole figure, later ones take over the parts that they move. */
  track?: number;
}

let count = 0;

/**
 * A figure that plays animations. Their time runs with or without a picture, and also while the figure still
 * loads: what waits for an animation to end always hears of it.
 */
@component("Skeleton")
export class Skeleton extends Visual {
  static override readonly values = ["path", "skin", "speed", "paused", "mix", "color", "grey", "animation"];

  readonly kind = "skeleton";
  /** Every figure has one dress, its file; the name is kept for those who ask. */
  skin = "default";
  /** Multiplies the time that passes. */
  speed = 1;
  paused = false;
  /** Seconds that one animation takes to turn into the next. */
  mix = 0.08;
  /** Whether a blow may turn it all white for the blink of an eye. */
  flashes = true;
  /** Called at the end of every animation, and of every round of a loop. */
  onComplete: ((playing: Playing) => void) | undefined = undefined;
  /** Called with what an animation tells on its way. */
  onEvent: ((name: string, playing: Playing) => void) | undefined = undefined;
  /** @internal Seconds that the figure has lived; everybody blinks at another time. */
  clock = (++count * 0.77) % 3;
  /** @internal */ readonly tracks: (Playing | undefined)[] = [];

  private readonly waiting: Playing[][] = [];
  private _path = "";
  private _data: Figure | undefined = undefined;
  private _color: Color = "#ffffff";
  private _grey = false;

  /** The figure by its path, "animation/gloop/dollop"; "" takes it away. */
  get path() {
    return this._path;
  }

  set path(path: string) {
    if (path === this._path) return;
    this._path = path;
    // Whoever comes back does not blink: a fight begins with those of the last one.
    const atHand = path ? pictureSource.figureAtHand(path) : undefined;
    this.show(atHand);
    if (path && !atHand) void this.load(path);
  }

  /** The figure itself, once it is there. */
  get data(): Figure | undefined {
    return this._data;
  }

  set data(figure: Figure | undefined) {
    this._path = figure?.path ?? "";
    this.show(figure);
  }

  /** Tint, with alpha. */
  get color() {
    return this._color;
  }

  set color(value: Color) {
    this._color = value;
    this.redraw();
  }

  get grey() {
    return this._grey;
  }

  set grey(value: boolean) {
    this._grey = value;
    this.redraw();
  }

  /** Names of the animations that the data lists. */
  get animations(): readonly string[] {
    return this._data?.animations ?? [];
  }

  /** Name of what plays on the first track; set, it plays in a loop. */
  get animation() {
    return this.tracks[0]?.name ?? "";
  }

  set animation(name: string) {
    if (name) this.play(name, { loop: true });
    else this.stop();
  }

  get current(): Playing | undefined {
    return this.tracks[0];
  }

  /** Plays an animation now, in place of what its track played and of what waited there. */
  play(name: string, { loop = false, track = 0 }: PlayOptions = {}): Playing {
    const playing = this.make(name, loop);
    this.waiting[track] = [];
    this.begin(playing, track);
    return playing;
  }

  /** Plays an animation once the one before it ended; a loop ends with the round it is in. */
  queue(
    name: string,
    { loop = false, track = 0, delay = 0 }: PlayOptions & { delay?: number } = {},
  ): Playing {
    const current = this.tracks[track];
    if (!current) return this.play(name, { loop, track });
    const next = this.make(name, loop);
    next.delay = delay;
    this.waiting[track] ??= [];
    if (this.waiting[track].length === 0) current.leaves = endOfRound(current);
    this.waiting[track].push(next);
    return next;
  }

  /** Empties one track, or all. */
  stop(track?: number) {
    if (track === undefined) {
      this.tracks.length = 0;
      this.waiting.length = 0;
    } else {
      this.tracks[track] = undefined;
      this.waiting[track] = [];
    }
    this.redraw();
  }

  override update(seconds: number) {
    if (!this.paused) this.advance(seconds * this.speed);
  }

  /** Lets time pass for the figure. */
  advance(seconds: number) {
    if (!this.moving) return;
    this.clock += seconds;
    for (let track = 0; track < this.tracks.length; track++) {
      const playing = this.tracks[track];
      if (playing) this.run(playing, track, seconds);
    }
    this.redraw();
  }

  /** A figure at the end of its last animation stands still. */
  private get moving() {
    return (
      this.tracks.some((playing) => playing && !playing.done) || this.waiting.some((list) => list.length > 0)
    );
  }

  private run(playing: Playing, track: number, seconds: number) {
    const { motion, loop } = playing;
    const before = playing.time;
    const after = before + seconds;
    playing.time = after;
    const rounds = loop ? Math.floor(after / motion.seconds + 1e-9) : 0;
    const first = loop ? Math.floor(before / motion.seconds + 1e-9) : 0;
    for (let round = first; round <= rounds; round++) {
      const start = round * motion.seconds;
      for (const [moment, name] of motion.events ?? [])
        if (start + moment > before + 1e-9 && start + moment <= after + 1e-9) this.tell(playing, name);
      const end = start + motion.seconds;
      if (end > before + 1e-9 && end <= after + 1e-9) this.tell(playing);
      // A listener may have played something else.
      if (this.tracks[track] !== playing) return;
    }
    this.follow(playing, track, after);
  }

  private follow(playing: Playing, track: number, time: number) {
    const next = this.waiting[track]?.[0];
    if (!next) return;
    const late = time - playing.leaves - next.delay;
    if (late < -1e-9) return;
    this.waiting[track].shift();
    this.begin(next, track);
    if (late > 0) this.run(next, track, late);
  }

  private tell(playing: Playing, event?: string) {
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

  private make(name: string, loop: boolean) {
    return new Playing(name, motionOf(name, this._data?.parts), loop);
  }

  private begin(playing: Playing, track: number) {
    const before = this.tracks[track];
    if (before) {
      before.from = undefined;
      playing.from = before;
      playing.mix = this.mix;
    }
    if (this.waiting[track]?.length) playing.leaves = playing.motion.seconds;
    this.tracks[track] = playing;
    this.redraw();
  }

  private show(figure: Figure | undefined) {
    this._data = figure;
    if (!figure && !this._path) this.stop();
    // What a name means can depend on the figure.
    if (figure)
      for (const playing of [this.tracks, ...this.waiting].flat())
        if (playing) playing.motion = motionOf(playing.name, figure.parts);
    this.redraw();
  }

  private async load(path: string) {
    const arrival = {};
    arrivals.expect(arrival, this.node);
    try {
      const figure = await pictureSource.figure(path);
      if (this.isValid && this._path === path) this.show(figure);
    } catch (error) {
      console.error(`figure "${path}": ${error}`);
    } finally {
      arrivals.end(arrival);
    }
  }
}

function endOfRound({ loop, time, motion: { seconds } }: Playing) {
  return loop ? (Math.floor(time / seconds) + 1) * seconds : Math.max(seconds, time);
}
