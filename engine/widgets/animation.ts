import { Component, component } from "../component";
import { type EaseName, easings } from "../easing";
import type { Node } from "../node";

/** "pingpong" goes there and back for ever, "reverse" once from the end to the start. */
export type WrapMode = "once" | "loop" | "pingpong" | "reverse";

type Property =
  "x" | "y" | "scaleX" | "scaleY" | "scale" | "angle" | "width" | "height" | "opacity" | "active";

/** A moment and the value then. The easing says how it goes on to the next key; "step" waits and jumps. */
export type Key = readonly [seconds: number, value: number | boolean, easing?: EaseName | "step"];

export interface Track {
  /** From the animation's node down; left out: that node itself. */
  path?: string;
  property: Property;
  keys: readonly Key[];
}

/** A point of a clip that its node hears of. */
export interface ClipEvent {
  at: number;
  name: string;
}

export interface Clip {
  name: string;
  seconds: number;
  wrap?: WrapMode;
  tracks: readonly Track[];
  events?: readonly ClipEvent[];
}

/**
 * Plays clips of keyframes on its node and those below. The node tells with "clip-event" and the event's name that
 * a clip passes one of its events, and with "finished" and the clip's name that it came to its end by itself.
 */
@component("Animation")
export class Animation extends Component {
  static override readonly values = ["clips", "playOnLoad", "speed"];

  clips: Clip[] = [];
  playOnLoad = false;
  /** May change while a clip plays. */
  speed = 1;
  private clip: Clip | undefined = undefined;
  private targets: { node: Node; track: Track }[] = [];
  private events: ClipEvent[] = [];
  private playing = false;
  private paused = false;
  private backwards = false;
  /** Seconds since this way through the clip began, and how many events it has passed. */
  private passed = 0;
  private told = 0;

  get isPlaying() {
    return this.playing && !this.paused;
  }

  override onLoad() {
    if (this.playOnLoad && !this.playing) this.play();
  }

  /** Plays a clip, else the first one, from its start; answers whether there is one. */
  play(name = this.clips[0]?.name): boolean {
    this.playing = this.rewind(name);
    return this.playing;
  }

  /** Stands still where it is. */
  stop() {
    this.playing = false;
  }

  pause() {
    this.paused = true;
  }

  resume() {
    this.paused = false;
  }

  /** Stops and shows the first frame of a clip, else of the one that played last. */
  rewind(name = this.clip?.name ?? this.clips[0]?.name): boolean {
    this.playing = false;
    this.paused = false;
    const clip = this.clips.find((each) => each.name === name);
    if (!clip) return false;
    this.clip = clip;
    this.targets = clip.tracks.flatMap((track) => this.target(track) ?? []);
    this.events = [...(clip.events ?? [])].sort((a, b) => a.at - b.at);
    this.begin(clip.wrap === "reverse");
    this.show(clip);
    return true;
  }

  override update(seconds: number) {
    let rest = seconds;
    // A handler of its events may pause it, play another clip or change the speed.
    while (rest > 0 && this.clip && this.isPlaying) rest = this.advance(this.clip, rest);
  }

  private target(track: Track) {
    const node = this.node.find(track.path ?? "");
    if (node) return { node, track };
    console.error(`animation: "${this.node.name}" has no node "${track.path}"`);
    return undefined;
  }

  private begin(backwards: boolean) {
    this.backwards = backwards;
    this.passed = 0;
    this.told = 0;
  }

  /** Goes on to the next event or the end, whichever the time allows; answers the seconds left over. */
  private advance(clip: Clip, seconds: number) {
    const { events, backwards, speed } = this;
    if (speed <= 0) return 0;
    const event = events[backwards ? events.length - 1 - this.told : this.told];
    const at = event && (backwards ? clip.seconds - event.at : event.at);
    const stop = Math.min(at ?? clip.seconds, clip.seconds);
    const left = this.passed + seconds * speed - stop;
    // Rounding of many small frames must not add one more.
    if (left < -1e-9) {
      this.passed += seconds * speed;
      this.show(clip);
      return 0;
    }
    this.passed = stop;
    this.show(clip);
    if (event) {
      this.told++;
      this.node.emit("clip-event", event.name, this);
    } else this.turn(clip);
    return Math.max(0, left / speed);
  }

  private turn(clip: Clip) {
    if (clip.seconds > 0 && clip.wrap === "loop") this.begin(false);
    else if (clip.seconds > 0 && clip.wrap === "pingpong") this.begin(!this.backwards);
    else {
      this.playing = false;
      this.node.emit("finished", clip.name, this);
    }
  }

  private show(clip: Clip) {
    const time = this.backwards ? clip.seconds - this.passed : this.passed;
    for (const { node, track } of this.targets)
      (node as unknown as Record<string, number | boolean>)[track.property] = valueAt(track.keys, time);
  }
}

function valueAt(keys: readonly Key[], time: number): number | boolean {
  let at = 0;
  while (at + 1 < keys.length && keys[at + 1][0] <= time) at++;
  const [start, value, easing = "linear"] = keys[at];
  const next = keys[at + 1];
  if (!next || time <= start || easing === "step") return value;
  const [end, goal] = next;
  if (typeof value !== "number" || typeof goal !== "number") return value;
  return value + (goal - value) * easings[easing]((time - start) / (end - start));
}
