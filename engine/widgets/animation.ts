import { Component, component } from "../component";
import { type EaseName, easings } from "../easing";
import type { Node } from "../node";

/** "pingpong" plays forward and back forever, "reverse" once from the end to the start. */
export type WrapMode = "once" | "loop" | "pingpong" | "reverse";

type Property =
  "x" | "y" | "scaleX" | "scaleY" | "scale" | "angle" | "width" | "height" | "opacity" | "active";

/** A time and the value at that time. The easing leads to the next key; "step" waits and then jumps. */
export type Key = readonly [seconds: number, value: number | boolean, easing?: EaseName | "step"];

export interface Track {
  /** Path of the animated node, from the animation's own node. By default, that node itself is animated. */
  path?: string;
  property: Property;
  keys: readonly Key[];
}

/** An event that the node emits when a clip passes the time `at`, in seconds. */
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
 * Plays clips of keyframes on its node and those below. The node emits "clip-event" with the event's name
 * when a clip passes one of its events, and "finished" with the clip's name when a clip has ended by itself.
 */
@component("Animation")
export class Animation extends Component {
  static override readonly values = ["clips", "playOnLoad", "speed"];

  clips: Clip[] = [];
  playOnLoad = false;
  /** Factor for the playback speed. May change while a clip plays. */
  speed = 1;
  private clip: Clip | undefined = undefined;
  private targets: { node: Node; track: Track }[] = [];
  private events: ClipEvent[] = [];
  private playing = false;
  private paused = false;
  private backwards = false;
  /** Seconds since this pass through the clip began. */
  private passedSeconds = 0;
  /** Number of events emitted in this pass. */
  private firedEvents = 0;

  get isPlaying() {
    return this.playing && !this.paused;
  }

  override onLoad() {
    if (this.playOnLoad && !this.playing) this.play();
  }

  /** Plays a clip from its start, by default the first one. Returns whether it exists. */
  play(name = this.clips[0]?.name): boolean {
    this.playing = this.rewind(name);
    return this.playing;
  }

  /** Stops the clip in its current state. */
  stop() {
    this.playing = false;
  }

  pause() {
    this.paused = true;
  }

  resume() {
    this.paused = false;
  }

  /**
   * Stops, and shows the first frame of a clip: by default the one that played last, or the first clip if
   * none has played. Returns whether the clip exists.
   */
  rewind(name = this.clip?.name ?? this.clips[0]?.name): boolean {
    this.playing = false;
    this.paused = false;
    const clip = this.clips.find((each) => each.name === name);
    if (!clip) return false;
    this.clip = clip;
    this.targets = clip.tracks.flatMap((track) => this.findTarget(track) ?? []);
    this.events = [...(clip.events ?? [])].sort((a, b) => a.at - b.at);
    this.beginPass(clip.wrap === "reverse");
    this.showCurrentFrame(clip);
    return true;
  }

  override update(seconds: number) {
    let remaining = seconds;
    // Check the state each time, because an event handler may pause the animation, play another clip or
    // change the speed.
    while (remaining > 0 && this.clip && this.isPlaying) remaining = this.advance(this.clip, remaining);
  }

  private findTarget(track: Track) {
    const node = this.node.find(track.path ?? "");
    if (node) return { node, track };
    console.error(`animation: "${this.node.name}" has no node "${track.path}"`);
    return undefined;
  }

  private beginPass(backwards: boolean) {
    this.backwards = backwards;
    this.passedSeconds = 0;
    this.firedEvents = 0;
  }

  /** Advances to the next event or the end, as far as the time allows. Returns the seconds left over. */
  private advance(clip: Clip, seconds: number) {
    const { events, backwards, speed } = this;
    if (speed <= 0) return 0;
    const event = events[backwards ? events.length - 1 - this.firedEvents : this.firedEvents];
    const at = event && (backwards ? clip.seconds - event.at : event.at);
    const stop = Math.min(at ?? clip.seconds, clip.seconds);
    const left = this.passedSeconds + seconds * speed - stop;
    // Tolerate the rounding errors of many short frames, so that they don't cost an extra frame.
    if (left < -1e-9) {
      this.passedSeconds += seconds * speed;
      this.showCurrentFrame(clip);
      return 0;
    }
    this.passedSeconds = stop;
    this.showCurrentFrame(clip);
    if (event) {
      this.firedEvents++;
      this.node.emit("clip-event", event.name, this);
    } else this.finishPass(clip);
    return Math.max(0, left / speed);
  }

  private finishPass(clip: Clip) {
    if (clip.seconds > 0 && clip.wrap === "loop") this.beginPass(false);
    else if (clip.seconds > 0 && clip.wrap === "pingpong") this.beginPass(!this.backwards);
    else {
      this.playing = false;
      this.node.emit("finished", clip.name, this);
    }
  }

  private showCurrentFrame(clip: Clip) {
    const time = this.backwards ? clip.seconds - this.passedSeconds : this.passedSeconds;
    for (const { node, track } of this.targets)
      (node as unknown as Record<string, number | boolean>)[track.property] = getValueAt(track.keys, time);
  }
}

function getValueAt(keys: readonly Key[], time: number): number | boolean {
  let at = 0;
  while (at + 1 < keys.length && keys[at + 1][0] <= time) at++;
  const [start, value, easing = "linear"] = keys[at];
  const next = keys[at + 1];
  if (!next || time <= start || easing === "step") return value;
  const [end, goal] = next;
  if (typeof value !== "number" || typeof goal !== "number") return value;
  return value + (goal - value) * easings[easing]((time - start) / (end - start));
}
